import type { SyncPromise } from '../../../../base/SyncPromise.ts';

/** Ends the evaluation of a path, which is to be repeated when a schema has been read. */
export class Waiting {
  readonly promise: SyncPromise<unknown>;

  constructor(promise: SyncPromise<unknown>) {
    this.promise = promise;
  }
}
export default Waiting;
