import heldKey from '../../../events/heldKey.ts';
import secondPress from '../../../events/secondPress.ts';
import type { Card } from '../../widgets/Card.ts';

/** In milliseconds. */
const DOUBLE_TAP = 500;

/** Until then, the second half of a double tap on the card can come. */
const tapEnds = new WeakMap<Card, number>();

/**
 * To be asked once for each tap that submits a form or opens a card. A listener would send it twice, or send that of the
 * next record, which a fast server has put there since. So it would while Enter is held.
 */
function isSecondTap(card: Card): boolean {
  const now = Date.now();
  const isSecond = now < (tapEnds.get(card) ?? 0) && secondPress.isUnderWay();
  tapEnds.set(card, now + DOUBLE_TAP);
  return isSecond || heldKey.isRepeating();
}

export default isSecondTap;
