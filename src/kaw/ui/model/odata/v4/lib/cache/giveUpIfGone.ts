import type { _Cache } from '../_Cache.ts';
import isNotFound from '../isNotFound.ts';
import isGone from './isGone.ts';

/**
 * A change of what others have deleted would fail for ever, with all that is sent with it. Where the request only refers
 * to that, each service has a status of its own for it.
 */
function giveUpIfGone(
  cache: _Cache,
  error: { status?: number },
  editUrl: string,
  giveUp: () => void,
  onlyRefers = false,
): void {
  if (onlyRefers ? error.status : isNotFound(error)) {
    isGone
      .ask(cache.oRequestor, editUrl + cache.getCustomQuery())
      .then((gone) => gone && giveUp())
      .caught();
  }
}
export default giveUpIfGone;
