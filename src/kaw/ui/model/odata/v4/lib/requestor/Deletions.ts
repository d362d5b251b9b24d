/**
 * Deletions of which not everybody has heard. Services number the parts of a record anew from the last one that is left,
 * so that a new entity can get the key of one that is still being deleted here. Then that one is gone, and whoever waits
 * to forget it has to do so before the key stands for the new one.
 */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';

interface Deletion {
  /** Of the entity, from the root of the service. */
  editUrl: string;
  end(): void;
}

export class Deletions {
  private readonly running = new Set<Deletion>();

  /** Settles as the promise does, or at once where a new entity is about to take the key. */
  untilKeyIsTaken(editUrl: string, promise: PromiseLike<unknown>): SyncPromise<void> {
    return new SyncPromise((resolve, reject) => {
      const deletion = { editUrl, end: () => resolve() };
      this.running.add(deletion);
      SyncPromise.resolve(promise)
        .finally(() => this.running.delete(deletion))
        .then(deletion.end, reject);
    });
  }

  takeKey(editUrl: string): void {
    for (const deletion of this.running) {
      if (deletion.editUrl === editUrl) {
        deletion.end();
      }
    }
  }
}
export default Deletions;
