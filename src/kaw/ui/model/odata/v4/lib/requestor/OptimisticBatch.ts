/**
 * Sends the first batch of a page before the application has built it: as it was when the page was last
 * visited. When the application's batch then turns out to be the same, its answer is already on the way.
 */

import Log from '../../../../../../base/Log.ts';
import withoutQuery from '../../../../../../base/util/withoutQuery.ts';
import CacheManager from '../../../../../core/cache/CacheManagerNOP.ts';
import type { ModelInterface } from '../../ModelInterface.ts';
import _Helper from '../_Helper.ts';
import type { Batch, BatchRequest, BatchResponse } from '../BatchSerializer.ts';
import type { RequestError } from '../helper/errors.ts';
import type { BatchQueue } from './batchQueue.ts';

/** What is kept of a batch: requests that read, without what proves who asks. */
interface StoredBatch {
  groupId: string;
  requests: BatchRequest[];
}

interface EarlyBatch {
  key: string;
  firstBatch?: StoredBatch;
  result?: Promise<Batch<BatchResponse>>;
}

type Send = (requests: BatchRequest[], groupId: string) => Promise<Batch<BatchResponse>>;

const KEY_PREFIX = 'kaw.ui.model.odata.v4.optimisticBatch:';
const COMPONENT = 'kaw.ui.model.odata.v4.lib._Requestor';
const SECRET = /^(x-csrf-token|kaw-contextid|authorization|cookie)$/i;

export class OptimisticBatch {
  /** Null before the store has answered, and again once the first batch has come. */
  oOptimisticBatch: EarlyBatch | null = null;
  private readonly model: ModelInterface;

  constructor(model: ModelInterface) {
    this.model = model;
  }

  /** Whether both would read the same; what differs from session to session does not count. */
  static matchesOptimisticBatch(
    requests: BatchQueue,
    groupId: string,
    storedRequests: BatchRequest[],
    storedGroupId: string,
  ): boolean {
    return (
      groupId === storedGroupId &&
      isReadOnly(requests) &&
      _Helper.deepEqual(requests.flat().map(toStored), storedRequests)
    );
  }

  async sendOptimisticBatch(isBatchSent: () => boolean, send: Send): Promise<void> {
    const key = document.URL;
    try {
      const firstBatch = (await CacheManager.get(KEY_PREFIX + key)) as StoredBatch | undefined;
      if (!firstBatch) {
        this.oOptimisticBatch = { key };
      } else if (isBatchSent()) {
        Log.error(
          'optimistic batch: #sendBatch called before optimistic batch payload could be read',
          undefined,
          COMPONENT,
        );
      } else {
        const result = send(firstBatch.requests, firstBatch.groupId);
        // whether anybody needs it is not yet known
        result.catch(() => {});
        this.oOptimisticBatch = { key, firstBatch, result };
        Log.info('optimistic batch: sent ', withoutQuery(key), COMPONENT);
      }
    } catch (error) {
      this.model.getReporter()(error as RequestError);
    }
  }

  /** The answer to the early batch if it serves for the given one, which then need not be sent. */
  processOptimisticBatch(
    requests: BatchQueue,
    groupId: string,
  ): Promise<Batch<BatchResponse>> | undefined {
    const early = this.oOptimisticBatch;
    if (!early) {
      return undefined;
    }
    this.oOptimisticBatch = null;
    const { key, firstBatch, result } = early;
    const enabler = this.model.getOptimisticBatchEnabler();
    const isEnabled = async () => !!(await enabler!(key));

    if (firstBatch) {
      const { matchesOptimisticBatch } = OptimisticBatch;
      if (matchesOptimisticBatch(requests, groupId, firstBatch.requests, firstBatch.groupId)) {
        if (enabler) {
          this.report(async () => {
            if (!(await isEnabled())) {
              await CacheManager.del(KEY_PREFIX + key);
              Log.info(
                'optimistic batch: disabled, batch payload deleted',
                withoutQuery(key),
                COMPONENT,
              );
            }
          });
        }
        Log.info('optimistic batch: success, response consumed', withoutQuery(key), COMPONENT);
        return result;
      }
      Log.warning('optimistic batch: mismatch, response skipped', withoutQuery(key), COMPONENT);
      this.report(() => CacheManager.del(KEY_PREFIX + key));
    }

    if (enabler && !isReadOnly(requests)) {
      Log.warning('optimistic batch: modifying batch not supported', withoutQuery(key), COMPONENT);
    } else if (enabler) {
      const batch: StoredBatch = { groupId, requests: requests.flat().map(toStored) };
      this.report(async () => {
        if (await isEnabled()) {
          await CacheManager.set(KEY_PREFIX + key, batch);
          Log.info('optimistic batch: enabled, batch payload saved', withoutQuery(key), COMPONENT);
        } else {
          Log.info('optimistic batch: disabled', withoutQuery(key), COMPONENT);
        }
      });
    }
    return undefined;
  }

  /** Neither the store nor the application's answer may stop a batch. */
  private report(work: () => Promise<void>): void {
    work().catch(this.model.getReporter());
  }
}
export default OptimisticBatch;

function isReadOnly(requests: BatchQueue): boolean {
  return requests.every((entry) => !Array.isArray(entry) && entry.method === 'GET');
}

function toStored({ url, headers }: BatchRequest): BatchRequest {
  const kept = Object.entries(headers ?? {}).filter(
    ([name, value]) => value !== undefined && !SECRET.test(name),
  );
  return { method: 'GET', url, headers: Object.fromEntries(kept) };
}
