/**
 * Others may change a property while the user does so, too. Where that is read, the user's text stays in view, and nobody
 * has seen theirs. So the next save goes out with the version that the user knows, and the server refuses it once.
 */
import deepEqual from '../../../../../base/util/deepEqual.ts';
import type { Entity } from '../entities/EntityStore.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { RequestRecord, WireError } from '../requests/types.ts';

interface Versions {
  known: string;
  read: string;
}

export class OvertakenChanges {
  private readonly model: ODataModel;
  /** By the paths of the properties, the tags of the version that the user knows and of the next one. */
  private readonly versions = new Map<string, Versions>();
  /** Keys of entities whose next version is known to come from the user, or was told. */
  private readonly expected = new Set<string>();
  /** By their keys, the tags with which entities were refused; the user was told of that. They count until a save. */
  private readonly refused = new Map<string, string | undefined>();
  /** The path of the property that a user is typing over. */
  private typed: string | undefined;

  constructor(model: ODataModel) {
    this.model = model;
  }

  followTyping(path: string, isTyping: boolean): void {
    const property = toProperty(path);
    if (isTyping) {
      this.begin(path);
      this.typed = property;
    } else if (this.typed === property) {
      this.typed = undefined;
    }
  }

  /** The property is about to be changed: unless that was so before, what the model has of it is in view. */
  begin(path: string): void {
    const property = toProperty(path);
    const [, key = '', name = ''] = property.split('/');
    if (property !== this.typed && this.model.mChangedEntities[key]?.[name] === undefined) {
      this.versions.delete(property);
    }
  }

  /** To be called before an entity that was read is stored. */
  compare(key: string, fresh: Entity): void {
    const { mChangedEntities, _parts: parts } = this.model;
    const known = parts.store.get(key);
    const [eTag, latest] = [known, fresh].map((entity) => entity?.__metadata?.etag);
    if (this.expected.delete(key) || !eTag || !latest || eTag === latest) {
      return;
    }
    const [, typedKey, typedName = ''] = this.typed?.split('/') ?? [];
    const typed = typedKey === key ? [typedName] : [];
    for (const name of [...Object.keys(mChangedEntities[key] ?? {}), ...typed]) {
      const path = `/${key}/${name}`;
      const isOther =
        name !== '__metadata' && name in fresh && !deepEqual(fresh[name], known![name]);
      if (isOther && !this.versions.has(path)) {
        this.versions.set(path, { known: eTag, read: latest });
      }
    }
  }

  /** Of the version that the change is based on. */
  findETag(key: string, change: Entity): string | undefined {
    const stored = this.model._parts.store.get(key);
    const names = Object.keys(change).filter((name) => !deepEqual(change[name], stored?.[name]));
    return names.map((name) => this.versions.get(`/${key}/${name}`)?.known).find(Boolean);
  }

  /** The server has taken the change. What it has made of the entity may have been read before. */
  accept(key: string, change: Entity, eTag: string | undefined): void {
    for (const [path, { read }] of this.versions) {
      if (path.startsWith(`/${key}/`) && (!eTag || read === eTag)) {
        this.versions.delete(path);
      }
    }
    this.forget(key, change);
    this.refused.delete(key);
    if (!eTag) {
      this.expect(key);
    }
  }

  /**
   * The user was told that others were faster, and the entity has been read again. Of a change set the server tells but
   * one such entity, so that any other has to be refused by itself. An entity can have a new state each time, as where the
   * service has kept its change. So it counts only once as the refused one, unless others have changed the same again, or
   * the next save has gone out before it was read.
   */
  acceptAfter({ changeSet = {} }: WireError, key: string, { data, headers }: RequestRecord): void {
    const eTag = headers['If-Match'];
    const isFirst = !this.refused.has(key) || this.refused.get(key) === eTag;
    const isRefused =
      eTag !== this.model._getETag(`/${key}`) && (isFirst || !!this.findETag(key, data ?? {}));
    if (isRefused && (changeSet.refusedKey ??= key) === key) {
      this.refused.set(key, eTag);
      this.forget(key, data ?? {});
    }
  }

  /** What is read next may come from the user's own doing. */
  expect(key: string): void {
    this.expected.add(key);
  }

  private forget(key: string, change: Entity): void {
    for (const name of Object.keys(change)) {
      this.versions.delete(`/${key}/${name}`);
    }
  }
}
export default OvertakenChanges;

/** Complex values are compared as a whole. */
function toProperty(path: string): string {
  return path.split('/', 3).join('/');
}
