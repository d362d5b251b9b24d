/** The annotations by which a service tells that it has sent only the first rows of a collection with its entity. */
import type { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _Cache } from '../_Cache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import type { Entity } from './types.ts';

const nextLinks = {
  has(cache: _Cache, collectionPath: string): boolean {
    const { owner, name } = find(cache, collectionPath);
    return !!owner?.[name];
  },

  /** All rows have been read. */
  remove(cache: _Cache, collectionPath: string): void {
    const { owner, name } = find(cache, collectionPath);
    delete owner?.[name];
  },

  /**
   * The user still sees a row whose page is yet to come, as the entity above has been read again. Reads that row, and
   * answers a lock for the change that waits for it; answers nothing where there is no such page.
   */
  readRow(
    cache: _Cache,
    rowPath: string,
    groupLock: _GroupLock,
  ): SyncPromise<_GroupLock> | undefined {
    const end = rowPath.indexOf('(', rowPath.lastIndexOf('/') + 1);
    const collectionPath = rowPath.slice(0, Math.max(end, 0));
    if (!collectionPath || !nextLinks.has(cache, collectionPath)) {
      return undefined;
    }
    const laterLock = groupLock.getUnlockedCopy();
    groupLock.unlock();
    const readLock = cache.oRequestor.getUnlockedAutoCopy(laterLock);
    return cache
      .refreshSingle(readLock, collectionPath, undefined, rowPath.slice(end))
      .then(() => laterLock);
  },
};
export default nextLinks;

function find(cache: _Cache, path: string): { owner: Entity | undefined; name: string } {
  const slash = path.lastIndexOf('/');
  return {
    owner: cache.getValue(path.slice(0, Math.max(slash, 0))),
    name: `${path.slice(slash + 1)}@odata.nextLink`,
  };
}
