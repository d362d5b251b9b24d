/** The states of a popup. They follow each other in this order, and then start over. */
const PopupOpenState = {
  CLOSED: 'CLOSED',
  OPENING: 'OPENING',
  OPEN: 'OPEN',
  CLOSING: 'CLOSING',
} as const;

type PopupOpenState = (typeof PopupOpenState)[keyof typeof PopupOpenState];

export default PopupOpenState;
