/** How far a gesture has come. One that happens at a single moment is recognized when it ends. */
const TransitionState = {
  Possible: 0,
  Began: 1,
  Changed: 2,
  Ended: 3,
  Recognized: 3,
  Cancelled: 4,
  Failed: 5,
} as const;

export type GestureState = (typeof TransitionState)[keyof typeof TransitionState];

export default TransitionState;
