/**
 * What the user has changed in an entity is about to go on with fresh data of it, and so with its new state. Where others
 * have changed the same, the former state stays, so that the server refuses what would replace theirs unseen.
 */
import type { _Cache } from '../_Cache.ts';
import type { Entity } from './types.ts';

/** Partial data tell only of the properties that they have; the others count as unchanged. */
function keepState(
  cache: _Cache,
  path: string,
  entity: Entity,
  fresh: Entity,
  isPartial = false,
): void {
  const { '@odata.etag': eTag } = fresh;
  const patches = cache.patches.filter(({ update }) => update.entityPath === path);
  const isOvertaken = !!eTag && patches.some((patch) => patch.isOvertakenBy(fresh, isPartial));

  for (const patch of patches) {
    patch.servedETag = isOvertaken ? eTag : undefined;
  }
  if (isOvertaken) {
    fresh['@odata.etag'] = entity['@odata.etag'];
  }
}
export default keepState;
