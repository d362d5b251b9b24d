/**
 * A property of a singleton. All that are read of one singleton share its cache, and so its request: each
 * adds its property to what that cache reads.
 */

import type { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../../Model.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import type { QueryOptions } from '../queryOptions.ts';
import PropertyCache from './PropertyCache.ts';
import { SingleCache } from './SingleCache.ts';
import type { ChangeListener, Requestor } from './types.ts';

/**
 * Delegates to a SingleCache pooled on the requestor. The constructor finds or creates it, and the
 * first successful metadata read adds this property to its late query options before a value is
 * fetched from it.
 */
export class SingletonPropertyCache extends PropertyCache {
  oSingleton: SingleCache;
  /** Of the property, within the singleton. */
  sRelativePath: string;
  oMetadataPromise?: SyncPromise<unknown>;

  constructor(requestor: Requestor, resourcePath: string, queryOptions: QueryOptions = {}) {
    // The query options go to the shared cache, so the parent class gets an empty set.
    super(requestor, resourcePath, {});
    const [name] = resourcePath.split('/', 1);
    // Options are part of the key, so the same singleton read with other options has its own
    // cache. "Me/Name" with {"a":"1"} gives the key `Me{"a":"1"}` and the relative path "Name".
    const key = name + JSON.stringify(queryOptions);
    const pool: Record<string, SingleCache> = (requestor.$mSingletonCacheByPath ??= {});

    pool[key] ??= new SingleCache(
      requestor,
      name,
      queryOptions,
      undefined,
      undefined,
      undefined,
      undefined,
      undefined,
      true,
    );
    this.oSingleton = pool[key];
    this.sRelativePath = resourcePath.slice(name.length + 1);
  }

  override fetchValue(
    groupLock: _GroupLock,
    _path?: string,
    onDataRequested?: (() => void) | null,
    listener?: ChangeListener | null,
    createsOnDemand?: boolean,
  ): SyncPromise<ModelData> {
    const { fetchMetadata } = this.oRequestor.getModelInterface();
    const metaPath = `/${_Helper.getMetaPath(this.sResourcePath)}`;
    const metadata = this.oMetadataPromise ?? fetchMetadata(metaPath);

    return metadata.then(() => {
      // Calls made before the metadata has arrived all get here, but just the first registers the
      // property. A failed metadata read is not kept, so the next call asks again.
      if (!this.oMetadataPromise) {
        this.oMetadataPromise = metadata;
        // Has to precede fetchValue, so that the shared cache knows of the property when it reads.
        this.addToSingleton();
      }
      return this.oSingleton.fetchValue(
        groupLock,
        this.sRelativePath,
        onDataRequested,
        listener,
        createsOnDemand,
      );
    });
  }

  private addToSingleton(): void {
    const { oRequestor, oSingleton, sRelativePath } = this;
    const lateQueryOptions = oSingleton.getLateQueryOptions() ?? {};
    const wrapped = _Helper.wrapChildQueryOptions(
      `/${oSingleton.getResourcePath()}`,
      sRelativePath,
      {},
      oRequestor.getModelInterface().fetchMetadata,
    );
    if (wrapped) {
      _Helper.aggregateExpandSelect(lateQueryOptions, wrapped);
    }
    // Needed even after merging in place: with no earlier options the object was created here, and
    // the cache does not hold it yet.
    oSingleton.setLateQueryOptions(lateQueryOptions);
  }
}
export default SingletonPropertyCache;
