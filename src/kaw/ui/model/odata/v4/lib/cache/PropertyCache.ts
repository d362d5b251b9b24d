/** The value of a property, or of a resource that answers with a single value. It is read once. */

import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../../Model.ts';
import { _Cache } from '../_Cache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import type { ChangeListener } from './types.ts';

/**
 * The first fetch sends the GET and stores its promise; later calls share it, even if it is
 * rejected, as this class never resets it.
 */
export class PropertyCache extends _Cache {
  oPromise?: SyncPromise<ModelData>;

  override fetchValue(
    groupLock: _GroupLock,
    _path?: string,
    onDataRequested?: (() => void) | null,
    listener?: ChangeListener | null,
    createsOnDemand?: boolean,
  ): SyncPromise<ModelData> {
    if (createsOnDemand) {
      throw new Error('Unsupported argument: bCreateOnDemand');
    }

    // No request takes this lock over, so it is released here.
    if (this.oPromise) {
      groupLock.unlock();
    } else {
      // A synchronous throw leaves oPromise unset, so a later call can try again; no listener is
      // registered then.
      try {
        this.oPromise = SyncPromise.resolve(
          this.oRequestor.send({
            method: 'GET',
            url: this.sResourcePath + this.sQueryString,
            groupLock,
            onSubmit: onDataRequested,
            metaPath: this.sMetaPath,
          }),
        );
      } catch (error) {
        // nothing may be requested now
        return SyncPromise.reject(error);
      }
      this.bSentRequest = true;
    }
    this.registerChangeListener('', listener);
    // An answer { value: 42 } yields 42. The null check matters because typeof null is 'object'
    // too, and reading its value would throw.
    return this.oPromise.then((response) =>
      typeof response === 'object' && response !== null ? response.value : response,
    );
  }
}
export default PropertyCache;
