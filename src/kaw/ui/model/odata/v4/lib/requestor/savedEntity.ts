/** What the server has made of an entity, by a change or an action, reaches all who have it or are reading it now. */
import type { SavedChange } from '../../ModelInterface.ts';
import _Helper from '../_Helper.ts';
import type { Entity } from '../cache/types.ts';
import type { OwnChanges } from './OwnChanges.ts';
import type { SavedChanges } from './SavedChanges.ts';

interface Receiver {
  readonly ownChanges: OwnChanges;
  readonly savedChanges: SavedChanges;
  getModelInterface(): { onSaved?(change: SavedChange): void };
}

export interface Saving {
  /** Where the entity is read, which can be below another one. */
  readUrl: string;
  /** The number of the batch that has brought the change. */
  sending: number;
  /** Those of the data that have become others by the change. */
  news: Entity;
}

const savedEntity = {
  tell(requestor: Receiver, change: SavedChange, { readUrl, sending, news }: Saving): void {
    const { data, editUrl, formerETag } = change;
    requestor.ownChanges.note(editUrl, formerETag, data['@odata.etag']);
    requestor.savedChanges.note({ data, formerETag, news, urls: [editUrl, readUrl] }, sending);
    requestor.getModelInterface().onSaved?.(change);
  },

  /** A copy, since each cache prepares what it takes over. Its collections belong to the cache that has asked. */
  membersOf(response: Entity | null): Entity {
    const members = Object.entries(response ?? {}).filter(([, member]) => !Array.isArray(member));
    return _Helper.clone(Object.fromEntries(members));
  },

  /** Of the data, what the entity has otherwise. */
  findNews(entity: Entity, data: Entity): Entity {
    const isNew = ([name, value]: [string, unknown]) =>
      name in entity && !_Helper.deepEqual(entity[name], value);
    return Object.fromEntries(Object.entries(data).filter(isNew));
  },
};
export default savedEntity;
