/**
 * What the user has changed in forms that are bound to the paths of entities, and that show others by now. A form's
 * binding ends then; who comes back before all is saved goes on with what was left.
 */
import type { _Cache } from '../lib/_Cache.ts';
import _Helper from '../lib/_Helper.ts';
import type { QueryOptions } from '../lib/queryOptions.ts';
import type { ODataContextBinding } from '../ODataContextBinding.ts';

export interface UnsavedEntity {
  /** Lists in the form know by it what they have read there. */
  generation: number;
  /** Answers the data with the changes, if they are in there and the form asks for the same. */
  takeCache(queryOptions: QueryOptions): _Cache | undefined;
}

export class UnsavedEntities {
  private readonly byPath = new Map<string, UnsavedEntity>();

  /** The binding is about to end. */
  leave(binding: ODataContextBinding): void {
    const { oCache: cache, mCacheQueryOptions: options, oElementContext: context } = binding;
    if (cache && context && !binding.isRelative() && binding.hasPendingChanges()) {
      this.byPath.set(context.getPath(), {
        generation: context.getGeneration(),
        takeCache(queryOptions) {
          if (!cache.hasPendingChangesForPath('') || !_Helper.deepEqual(options, queryOptions)) {
            return undefined;
          }
          cache.setActive(true);
          return cache;
        },
      });
    }
  }

  comeBack(path: string): UnsavedEntity | undefined {
    const entity = this.byPath.get(path);
    this.byPath.delete(path);
    return entity;
  }
}
export default UnsavedEntities;
