/** The associations of a managed object: other objects that it only names, by their ids. */
import assert from '../../../base/assert.ts';
import type { ManagedObject } from '../ManagedObject.ts';
import { ObjectWithProperties } from './ObjectWithProperties.ts';

export abstract class ObjectWithAssociations extends ObjectWithProperties {
  /** One id for 0..1, a list for 0..n. */
  // biome-ignore lint/suspicious/noExplicitAny: an id or a list, as declared
  declare mAssociations: Record<string, any>;

  /** The id, or a list of the ids; the default value (else null) while there are none. */
  // biome-ignore lint/suspicious/noExplicitAny: an id or a list, as declared
  getAssociation(name: string, defaultValue: unknown = null): any {
    const ids = this.mAssociations[name];
    return Array.isArray(ids) ? ids.slice() : (ids ?? defaultValue);
  }

  setAssociation(
    name: string,
    target: string | ManagedObject | null,
    suppressInvalidate?: boolean,
  ): this {
    const id = toId(target);
    const former = this.mAssociations[name];
    if (id === former) {
      return this;
    }

    if (former) {
      delete this.mAssociations[name];
      this._observer?.associationChange(this, name, 'remove', former);
    }
    if (id) {
      this.mAssociations[name] = id;
      this._observer?.associationChange(this, name, 'insert', id);
    }
    return this._invalidateUnlessSuppressed(suppressInvalidate);
  }

  addAssociation(name: string, target: string | ManagedObject, suppressInvalidate?: boolean): this {
    const id = toId(target);
    if (!id) {
      return this;
    }
    (this.mAssociations[name] ??= []).push(id);
    this._observer?.associationChange(this, name, 'insert', id);
    return this._invalidateUnlessSuppressed(suppressInvalidate);
  }

  /** Answers the removed id of a 0..n association, or null where there is no such id. */
  removeAssociation(
    name: string,
    target: string | ManagedObject | number,
    suppressInvalidate?: boolean,
  ): string | null {
    const ids = this.mAssociations[name] as string[] | undefined;
    const index = typeof target === 'number' ? target : (ids?.indexOf(toId(target)!) ?? -1);
    if (!ids?.[index]) {
      return null;
    }
    const [removed] = ids.splice(index, 1);
    this._observer?.associationChange(this, name, 'remove', removed);
    this._invalidateUnlessSuppressed(suppressInvalidate);
    return removed;
  }

  /** Empties a 0..n association and answers the former ids. */
  removeAllAssociation(name: string, suppressInvalidate?: boolean): string[] {
    const ids = this.mAssociations[name] as string[] | undefined;
    if (!ids) {
      return [];
    }
    delete this.mAssociations[name];
    for (const id of ids) {
      this._observer?.associationChange(this, name, 'remove', id);
    }
    this._invalidateUnlessSuppressed(suppressInvalidate);
    return ids;
  }
}
export default ObjectWithAssociations;

function toId(target: string | ManagedObject | null | undefined): string | undefined {
  const id = target && typeof target === 'object' ? target.getId?.() : target;
  assert(
    id === null || id === undefined || typeof id === 'string',
    'an association takes an id, a managed object or null',
  );
  return typeof id === 'string' && id ? id : undefined;
}
