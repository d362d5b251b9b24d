/** Brings an entity to what was saved while the answer that has it was on its way. */
import _Helper from '../_Helper.ts';
import type { OvertakingChange } from '../requestor/SavedChanges.ts';
import type { Entity } from './types.ts';

function catchUp(entity: Entity, url: string, missed: OvertakingChange[]): void {
  const { '@odata.etag': eTag } = entity;
  for (const change of missed.filter(({ urls }) => urls.includes(url))) {
    take(entity, change, eTag);
  }
}
export default catchUp;

/**
 * Unless the entity has the change already, or somebody else has made another state of it. Where no ETag tells, the rest
 * of the server's answer to the change may be older than the entity.
 */
function take(
  entity: Entity,
  { data, news, formerETag, isRead }: OvertakingChange,
  firstETag: string | undefined,
): void {
  const { '@odata.etag': eTag } = entity;
  // changes of one batch are all based on the state before it; "*" is that between them
  const isBetween = !isRead && (eTag === '*' || firstETag === formerETag);
  const isFormer = !!eTag && (eTag === formerETag || isBetween);
  const isOther = eTag === data['@odata.etag'] || ![undefined, '*'].includes(formerETag);
  // what was read may be older than the entity, though it was asked for later
  if (!isFormer && (isRead || (eTag && isOther))) {
    return;
  }
  const known = Object.entries(isFormer ? data : news).filter(([name]) => name in entity);
  _Helper.merge(entity, Object.fromEntries(known));
}
