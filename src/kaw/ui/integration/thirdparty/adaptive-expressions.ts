/** The expressions in the templates of Adaptive Cards payloads. */
import * as AdaptiveExpressions from 'adaptive-expressions';

export default AdaptiveExpressions;
