/*
 * Lifts the resolver out of the executor, which has to run at once, since Object.assign copies
 * $resolve right afterwards.
 */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';

/** A promise that somebody else fulfils. */
export type SettledLater = SyncPromise<void> & { $resolve: () => void };

function settledLater(): SettledLater {
  let $resolve!: () => void;
  const promise = new SyncPromise<void>((resolve) => {
    $resolve = () => resolve();
  });
  return Object.assign(promise, { $resolve });
}

export default settledLater;
