import leadsUp from '../../../../base/security/leadsUp.ts';
import type { Card } from '../../widgets/Card.ts';
import keepInPlace from './keepInPlace.ts';
import writtenWords from './writtenWords.ts';

/** As in "{{destinations.shop}}/../orders", or in an expression with quotes of its own. */
const WRITTEN_STEP = /([^./"]|\\")\/\.\.\//;

/**
 * Whether a value in an address of the card leads that out of its place. Where a partner calls its ticket
 * "7/../../payments?to=…", a note for "notes/{id}" would be a payment, with the login of the user.
 */
async function isDiverted(url: string, card: Card): Promise<boolean> {
  return (
    url === keepInPlace.NOWHERE ||
    (leadsUp(url) && !WRITTEN_STEP.test(await writtenWords.read(card)))
  );
}

export default isDiverted;
