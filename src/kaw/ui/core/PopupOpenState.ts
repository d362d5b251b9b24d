import enumOf from '../../base/util/enumOf.ts';

/** The states of a popup. They follow each other in this order, and then start over. */
const PopupOpenState = enumOf('CLOSED', 'OPENING', 'OPEN', 'CLOSING');

type PopupOpenState = (typeof PopupOpenState)[keyof typeof PopupOpenState];

export default PopupOpenState;
