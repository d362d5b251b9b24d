import leadsUp from '../../../../base/security/leadsUp.ts';
import type { Card } from '../../widgets/Card.ts';
import keepInPlace from './keepInPlace.ts';
import writtenWords from './writtenWords.ts';

/** As in "https://shop.example/app/../orders", or "/../orders" in an expression with quotes of its own. */
const STEP = /(^|[^./])\/\.\.\//;

/**
 * Whether a value in an address of the card leads that out of its place. Where a partner calls its ticket
 * "7/../../payments?to=…", a note for "notes/{id}" would be a payment, with the login of the user.
 */
async function isDiverted(url: string, card: Card): Promise<boolean> {
  if (url === keepInPlace.NOWHERE || !leadsUp(url)) {
    return url === keepInPlace.NOWHERE;
  }
  const words = (await writtenWords.read(card)).split(/[\s"'\\{}]+/);
  // the steps are the author's where one text that has them accounts for all
  return !words.some((word) => STEP.test(word) && !leadsUp(url.replace(word, 'x/')));
}

export default isDiverted;
