/**
 * Others may have deleted the entity that a change needs, and then the change would fail for ever, with all that is
 * sent with it. The answer to a change set names no entity, so that the server is asked for this one.
 */
import type { _Cache } from '../_Cache.ts';
import isNotFound from '../isNotFound.ts';

function giveUpIfGone(
  cache: _Cache,
  error: { status?: number },
  editUrl: string,
  giveUp: () => void,
): void {
  if (isNotFound(error)) {
    const groupLock = cache.oRequestor.lockGroup('$single', cache);
    cache.oRequestor
      .request('GET', editUrl + cache.getCustomQuery(), groupLock)
      .catch((answer) => isNotFound(answer) && giveUp());
  }
}
export default giveUpIfGone;
