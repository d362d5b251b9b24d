import AdaptiveCards from '../../thirdparty/adaptivecards.ts';

/** The root of a payload's elements. */
export class PayloadCard extends AdaptiveCards.AdaptiveCard {
  /** Whether somebody sees the elements, so that it pays to move them. */
  isWatched = true;
}

export default PayloadCard;
