/** The annotations by which a service tells that it has sent only the first rows of a collection with its entity. */
import type { _Cache } from '../_Cache.ts';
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
};
export default nextLinks;

function find(cache: _Cache, path: string): { owner: Entity | undefined; name: string } {
  const slash = path.lastIndexOf('/');
  return {
    owner: cache.getValue(path.slice(0, Math.max(slash, 0))),
    name: `${path.slice(slash + 1)}@odata.nextLink`,
  };
}
