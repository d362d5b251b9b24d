/**
 * Others may have deleted an entity that the user changes or deletes. The answer to a change set names no entity, so that
 * the server is asked for this one.
 */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { RequestError } from '../helper/errors.ts';
import isNotFound from '../isNotFound.ts';
import type { Requestor } from './types.ts';

const isGone = {
  ask(requestor: Requestor, url: string): SyncPromise<boolean> {
    const groupLock = requestor.lockGroup('$single', isGone);
    return SyncPromise.resolve(requestor.request('GET', url, groupLock)).then(
      () => false,
      (error) => isNotFound(error),
    );
  },

  /** Whether a deletion that has failed is as good as done. */
  afterDeletion(requestor: Requestor, error: RequestError, url: string): SyncPromise<boolean> {
    return error.status === 404 && error.changeSet
      ? isGone.ask(requestor, url)
      : SyncPromise.resolve(error.status === 404);
  },
};
export default isGone;
