/** The batches with changes that have been sent and are not yet answered, by group. */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { BatchQueue, QueuedRequest } from './batchQueue.ts';
import settledLater, { type SettledLater } from './settledLater.ts';

/**
 * The queue object itself is kept beside the promise, because it is the key by which the answer
 * later finds its entry.
 */
type RunningBatch = SettledLater & { $requests: BatchQueue };

export class RunningChanges {
  /**
   * A group has a key only while at least one of its batches runs, and `has` relies on that.
   * Without a prototype, a group named "constructor" is not found by mistake.
   */
  mRunningChangeRequests: Record<string, RunningBatch[]> = Object.create(null);

  batchRequestSent(groupId: string, requests: BatchQueue): void {
    const running = Object.assign(settledLater(), { $requests: requests });
    (this.mRunningChangeRequests[groupId] ??= []).push(running);
  }

  /**
   * Compares by identity, so the caller must hand over the very array that it gave to
   * `batchRequestSent`; an equal copy would leave the group running.
   */
  batchResponseReceived(groupId: string, requests: BatchQueue): void {
    const running = this.mRunningChangeRequests[groupId] ?? [];
    const index = running.findIndex(({ $requests }) => $requests === requests);
    const [answered] = index < 0 ? [] : running.splice(index, 1);
    if (running.length === 0) {
      delete this.mRunningChangeRequests[groupId];
    }
    // Comes after the removal, so that whoever waited no longer finds this batch in `has` or
    // `list`.
    answered?.$resolve();
  }

  has(groupId?: string): boolean {
    return groupId === undefined
      ? Object.keys(this.mRunningChangeRequests).length > 0
      : groupId in this.mRunningChangeRequests;
  }

  list(groupId: string): QueuedRequest[] {
    return (this.mRunningChangeRequests[groupId] ?? []).flatMap(({ $requests }) =>
      $requests.flat(),
    );
  }

  waitFor(groupId: string): SyncPromise<unknown> {
    return SyncPromise.all(this.mRunningChangeRequests[groupId] ?? []);
  }
}
export default RunningChanges;
