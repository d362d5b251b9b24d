/** What the query options "$select" and "$expand" ask of an entity, answered from what is loaded. */

import Log from '../../../../../base/Log.ts';
import deepClone from '../../../../../base/util/deepClone.ts';
import type { MaybeContext, ModelData } from '../../../Model.ts';
import type { EntityType } from '../metadata/types.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { Entity } from './EntityStore.ts';

/**
 * Answers "$select" and "$expand" from the entities in the model, without asking the server. The
 * options are split into lists of entries, and each step along a navigation property passes on
 * only what stands below it. One walk builds a copy of the chosen members, the other only tells
 * whether a reload is needed, and both choose names by the same filters. Entities that link to
 * each other in a circle are no danger, as every step takes a segment off the expand entries.
 */
export interface ReadOptions {
  select?: string;
  expand?: string;
}

const MAX_DEPTH = 30;

export class SelectExpand {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** A copy of an entity with what the options choose, or the data at any other path as it is. */
  getObject(path: string, context: MaybeContext, { select, expand }: ReadOptions = {}): ModelData {
    const { model } = this;
    const resolvedPath = model.resolve(path, context);
    const data = model._getObject(path, context);
    const type = resolvedPath ? model.oMetadata._getEntityTypeByPath(resolvedPath) : undefined;

    // Only an entity with a known type and a URI is copied; a list, a single value or absent data
    // goes back just as the model gave it.
    if (!type || !data?.__metadata?.uri) {
      return data;
    }
    return select || expand
      ? this.copy(data, type, splitEntries(select), splitEntries(expand))
      : deepClone(data, MAX_DEPTH);
  }

  /** Whether something that the options ask for has never been loaded. */
  isReloadNeeded(path: string, { select, expand }: ReadOptions = {}): boolean {
    const { model } = this;
    const type = model.oMetadata._getEntityTypeByPath(path);
    // Null is an answer, as the path leads to no entity, and needs no reload; undefined means that
    // nothing is known. A doubtful link asks for a reload even if its old target is still there.
    const data = model._getObject(path, undefined, false, true);
    if (data === undefined || model._parts.store.isDoubtful(path)) {
      return true;
    }
    return (
      !!type &&
      data !== null &&
      !Array.isArray(data) &&
      this.isIncomplete(data, type, splitEntries(select), splitEntries(expand))
    );
  }

  /** The names that the entries choose on this level; all of them without a choice, or with "*". */
  filterOwnSelect(entries: string[], names: string[]): string[] {
    return !entries.length || entries.includes('*') || entries.includes('**')
      ? names
      : names.filter((name) => entries.includes(name));
  }

  /**
   * Takes the first segments, each once: "Items/Product,Items" gives "Items". A select must choose
   * the name too, so "Name,Items/Price" keeps "Items" but drops "Customer".
   */
  filterOwnExpand(entries: string[], select: string[]): string[] {
    const names = new Set(entries.map((entry) => entry.split('/')[0]));
    const isChosen = (name: string) =>
      !select.length || select.some((entry) => /^\*/.test(entry) || entry.split('/')[0] === name);
    return [...names].filter(isChosen);
  }

  /** The entries below a navigation property. Choosing that itself chooses all below it. */
  filterByNavigationProperty(entries: string[], name: string): string[] {
    // The slash belongs to the comparison, or "Items" would also take entries of a longer name
    // that begins alike. "Items/Product/Name" becomes "Product/Name".
    return entries.flatMap((entry) =>
      entry.startsWith(`${name}/`) ? [entry.slice(name.length + 1)] : [],
    );
  }

  private copy(
    data: Entity,
    type: EntityType,
    select: string[],
    expand: string[],
  ): Entity | undefined {
    const { model } = this;
    const key = model._getKey(data);
    const isCreated = !!data.__metadata.created;
    const copy: Entity = {};

    const names = model.oMetadata._getMembers(type, 'property').map(({ name }) => name);
    for (const name of this.filterOwnSelect(select, names)) {
      // Null is a loaded value and is copied. A missing one makes the whole copy undefined, except
      // for an entity created here, where it is just left out.
      if (data[name] !== undefined) {
        copy[name] = deepClone(data[name], MAX_DEPTH);
      } else if (!isCreated) {
        Log.fatal(`No data loaded for select property: ${name} of entry: ${key}`);
        return undefined;
      }
    }
    copy.__metadata = deepClone(data.__metadata);

    const expanded = this.filterOwnExpand(expand, select);
    for (const name of expanded) {
      const related = this.copyRelated(data[name], type, name, select, expand);
      if (related === undefined) {
        Log.fatal(`No data loaded for expand property: ${name} of entry: ${key}`);
        return undefined;
      }
      // Without a related entity the name stays out of the copy, and as it counts as expanded, it
      // gets no "__deferred" below either.
      if (related !== null) {
        copy[name] = related;
      }
    }
    // Navigation properties that are chosen but not expanded are shown as deferred, with the
    // entity's URI and their name as the address.
    for (const name of this.filterOwnSelect(
      select,
      model.oMetadata._getNavigationPropertyNames(type),
    )) {
      if (!expanded.includes(name)) {
        copy[name] = { __deferred: { uri: `${data.__metadata.uri}/${name}` } };
      }
    }
    return copy;
  }

  /** Undefined when it isn't complete; null when the entity has no link there. */
  private copyRelated(
    link: ModelData,
    type: EntityType,
    name: string,
    select: string[],
    expand: string[],
  ): Entity | Entity[] | null | undefined {
    const keys: string[] | undefined = link?.__list ?? (link?.__ref && [link.__ref]);
    const target = this.model.oMetadata._getEntityTypeByNavProperty(type, name);
    if (!keys || !target) {
      return null;
    }
    const [inner, below] = [select, expand].map((entries) =>
      this.filterByNavigationProperty(entries, name),
    );
    const copies = keys.map((key) => {
      const data = this.model._getObject(`/${key}`);
      return data && this.copy(data, target, inner, below);
    });
    // One incomplete entity spoils the whole list, and through the callers the copy at the top. An
    // empty list stays an empty list.
    if (copies.includes(undefined)) {
      return undefined;
    }
    return link.__list ? copies : copies[0];
  }

  private isIncomplete(
    data: Entity,
    type: EntityType,
    select: string[],
    expand: string[],
  ): boolean {
    const { model } = this;
    // This comes before the other checks: an entity created here counts as complete even if values
    // are missing or it is marked invalid.
    if (data.__metadata?.created) {
      return false;
    }
    if (data.__metadata?.invalid) {
      return true;
    }
    const names = model.oMetadata._getMembers(type, 'property').map(({ name }) => name);
    if (this.filterOwnSelect(select, names).some((name) => data[name] === undefined)) {
      return true;
    }

    return this.filterOwnExpand(expand, select).some((name) => {
      const target = model.oMetadata._getEntityTypeByNavProperty(type, name);
      const link = data[name];
      // A link known to lead nowhere is complete; one that is deferred or was never loaded has no
      // keys and is caught below.
      if (!target || link === null) {
        return false;
      }
      const keys: string[] | undefined = link?.__list ?? (link?.__ref && [link.__ref]);
      const [inner, below] = [select, expand].map((entries) =>
        this.filterByNavigationProperty(entries, name),
      );
      return (
        !keys ||
        model._parts.store.isDoubtful(`/${model._getKey(data)}/${name}`) ||
        keys.some((key) => {
          const related = model._getObject(`/${key}`);
          return !related || this.isIncomplete(related, target, inner, below);
        })
      );
    });
  }
}
export default SelectExpand;

/**
 * Takes off spaces and one slash at either end, so "Name, /Items/" gives "Name" and "Items". No
 * text gives an empty list, which selects everything but expands nothing.
 */
function splitEntries(text?: string): string[] {
  return text ? text.split(',').map((entry) => entry.trim().replace(/^\/|\/$/g, '')) : [];
}
