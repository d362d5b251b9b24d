import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _Cache } from '../_Cache.ts';

/**
 * A change of an entity on its way to the server. Further ones wait for the answer, since that brings the ETag without
 * which the server would refuse them.
 */
export class Flight {
  private readonly cache: _Cache;
  private readonly editUrl: string;
  private readonly promise: SyncPromise<void>;
  private resolve = () => {};
  /** Changes can leave together. */
  private readonly earlier: SyncPromise<unknown> | undefined;

  constructor(cache: _Cache, editUrl: string) {
    this.cache = cache;
    this.editUrl = editUrl;
    this.promise = new SyncPromise<void>((resolve) => {
      this.resolve = resolve;
    });
    this.earlier = cache.mEditUrl2PatchPromise[editUrl];
    cache.mEditUrl2PatchPromise[editUrl] = this.promise;
  }

  /** Answers what lets the waiting changes go on. */
  land(): () => void {
    this.leave();
    return () => {
      // a later one can have landed meanwhile, and left its place to this one
      this.leave();
      this.resolve();
    };
  }

  private leave(): void {
    const { mEditUrl2PatchPromise: inFlight } = this.cache;
    if (inFlight[this.editUrl] !== this.promise) {
      return;
    }
    if (this.earlier?.isPending()) {
      inFlight[this.editUrl] = this.earlier;
    } else {
      delete inFlight[this.editUrl];
    }
  }
}
export default Flight;
