import { SyncPromise } from '../../../../base/SyncPromise.ts';
import _Helper from '../lib/_Helper.ts';

/** A refresh that waits for the next read of its binding. */
export interface RefreshPromise extends SyncPromise<unknown> {
  /** Whether the user need not know of the read. */
  $isSilent: boolean;
  $resolve(read: PromiseLike<unknown>): void;
  $cancel(): void;
}

function createRefreshPromise(isSilent = false): RefreshPromise {
  let $resolve: RefreshPromise['$resolve'] = () => {};
  let $cancel = () => {};
  const promise = new SyncPromise<unknown>((resolve, reject) => {
    $resolve = resolve;
    $cancel = () => reject(_Helper.createCanceledError('Binding already destroyed'));
  });
  // whoever has asked for the refresh hears of it
  promise.caught();
  return Object.assign(promise, { $isSilent: isSilent, $resolve, $cancel });
}

export default createRefreshPromise;
