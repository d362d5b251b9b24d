/** The renderer of Adaptive Cards payloads. */
import * as AdaptiveCards from 'adaptivecards';

export default AdaptiveCards;
