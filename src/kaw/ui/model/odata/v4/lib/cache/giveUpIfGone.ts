import type { _Cache } from '../_Cache.ts';
import isNotFound from '../isNotFound.ts';
import isGone from './isGone.ts';

/** A change of what others have deleted would fail for ever, with all that is sent with it. */
function giveUpIfGone(
  cache: _Cache,
  error: { status?: number },
  editUrl: string,
  giveUp: () => void,
): void {
  if (isNotFound(error)) {
    isGone
      .ask(cache.oRequestor, editUrl + cache.getCustomQuery())
      .then((gone) => gone && giveUp())
      .caught();
  }
}
export default giveUpIfGone;
