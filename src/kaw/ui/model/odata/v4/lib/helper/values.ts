/** Reads and merges cached entities: what the user is changing survives fresh data of the server. */

import isForbiddenName from '../../../../../../base/util/isForbiddenName.ts';
import isPlainObject from '../../../../../../base/util/isPlainObject.ts';
import type { ModelData } from '../../../../Model.ts';
import type { EntityList } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { QueryOptions } from '../queryOptions.ts';
import changes, { type ChangeListeners } from './changes.ts';
import paths from './paths.ts';
import type { Entity } from './predicates.ts';
import records from './records.ts';
import selections, { type SelectTree } from './selections.ts';
import servedValues from './servedValues.ts';
import unsavedRows from './unsavedRows.ts';

const { IS_SELECTED, NO_DATA, PREFIX, PRIVATE: PRIVATE_ANNOTATIONS, UPDATING } = clientAnnotations;

/** Whether the entity at the path must keep its key. */
export type KeyCheck = (path: string) => boolean;

const values = {
  /** The value at the path, and nothing as soon as a step is missing. */
  drillDown(value: ModelData, path: string | string[]): ModelData {
    const segments = Array.isArray(path) ? path : path.split('/').filter(Boolean);
    let found = value;

    for (const segment of segments) {
      if (typeof found !== 'object' || found === null || !Object.hasOwn(found, segment)) {
        return undefined;
      }
      found = found[segment];
    }
    return found;
  },

  /**
   * Merges into a cached entity what fresh data has for the selected paths. Selected properties that
   * are still missing then are marked, unless `skipsNoData`.
   */
  updateSelected(
    listeners: ChangeListeners,
    path: string,
    target: Entity,
    source: Entity,
    selected?: string[],
    keepsKey?: KeyCheck,
    skipsNoData?: boolean,
  ): void {
    const merge: SelectedMerge = { listeners, keepsKey, skipsNoData };
    mergeSelected(merge, path, selections.buildSelect(selected), target, source);
  },

  /** Takes over what the target lacks. */
  updateNonExisting(target: Entity, source: Entity): void {
    for (const name of Object.keys(source)) {
      if (isForbiddenName(name)) {
        continue;
      }
      if (!Object.hasOwn(target, name)) {
        target[name] = source[name];
      } else if (isPlainObject(target[name]) && isPlainObject(source[name])) {
        values.updateNonExisting(target[name], source[name]);
      }
    }
  },

  /** Takes over the value at the path where the target has none, or null if that counts as none. */
  inheritPathValue(
    segments: string[],
    source: Entity,
    target: Entity,
    overwritesNull?: boolean,
  ): void {
    const isMissing = (owner: Entity, name: string) =>
      !Object.hasOwn(owner, name) || (!!overwritesNull && owner[name] === null);
    let from = source;
    let to = target;

    for (const [index, name] of segments.entries()) {
      if (isForbiddenName(name)) {
        return;
      }
      if (index < segments.length - 1) {
        if (isMissing(to, name)) {
          to[name] = {};
        }
        from = from?.[name];
        to = to[name];
        if (!to) {
          return;
        }
      } else if (isMissing(to, name)) {
        to[name] = from?.[name];
        if (from?.[name + NO_DATA]) {
          to[name + NO_DATA] = true;
        }
      }
    }
  },

  /** Whether the entity, or one in the list, lacks the property. Null is a value. */
  isMissingProperty(value: unknown, path: string): boolean {
    if (path.includes('*')) {
      throw new Error(`Unsupported property path ${path}`);
    }
    const isMissing = (part: unknown, [name, ...rest]: string[]): boolean => {
      if (Array.isArray(part)) {
        return part.some((element) => isMissing(element, [name, ...rest]));
      }
      return name !== undefined && isPlainObject(part)
        ? isMissing(Object.hasOwn(part, name) ? part[name] : undefined, rest)
        : part === undefined;
    };
    return isMissing(value, paths.withoutCasts(path).split('/'));
  },

  /** What the options ask for and the value lacks. */
  getMissingPropertyPaths(value: unknown, options: QueryOptions): string[] {
    return selections
      .convertExpandSelectToPaths(options)
      .filter((path) => !path.includes('*') && values.isMissingProperty(value, path));
  },

  /**
   * Puts values that are on their way to the server back into fresh data, and so with new and deleted rows. Where
   * there is no fresh data it answers a record of these values, if there are any.
   */
  restoreUpdatingProperties(old: Entity | null | undefined, fresh: ModelData): ModelData {
    let result = fresh;

    for (const name of Object.keys(old ?? {})) {
      const value = old![name];
      if (name.startsWith('@') || isForbiddenName(name)) {
        continue;
      }
      if (Array.isArray(value)) {
        if (Array.isArray(result?.[name]) && !(value as EntityList).$postBodyCollection) {
          result[name] = joinRows({}, name, value, result[name]);
        }
        continue;
      }
      if (isPlainObject(value)) {
        const restored = values.restoreUpdatingProperties(value, result?.[name]);
        if (restored !== result?.[name]) {
          result ??= {};
          result[name] = restored;
        }
      } else if (old![name + UPDATING]) {
        result ??= {};
        servedValues.keep(old!, result, name);
        result[name] = value;
        result[name + UPDATING] = true;
      }
    }
    return result;
  },

  /** Takes the mark from the value at the path. */
  deleteUpdating(path: string, entity: Entity): void {
    const segments = path.split('/');
    let owner: ModelData = entity;

    for (const [index, name] of segments.entries()) {
      const value = owner[name];
      if (index === segments.length - 1 || (value !== null && typeof value !== 'object')) {
        delete owner[name + UPDATING];
        servedValues.forget(owner, name);
        return;
      }
      if (!isPlainObject(value)) {
        return;
      }
      owner = value;
    }
  },

  /** A record that holds nothing but the value at the path, and the types that this names. */
  makeUpdateData(segments: string[], value: unknown, isUpdating?: boolean): Entity {
    const [name, ...rest] = segments;
    if (paths.isTypeCast(name)) {
      return { '@odata.type': `#${name}`, ...values.makeUpdateData(rest, value, isUpdating) };
    }
    if (rest.length > 0) {
      return { [name]: values.makeUpdateData(rest, value, isUpdating) };
    }
    return { [name]: value, ...(isUpdating && { [name + UPDATING]: true }) };
  },

  copySelected(old: Entity, fresh: Entity): void {
    if (IS_SELECTED in old) {
      fresh[IS_SELECTED] = old[IS_SELECTED];
    }
  },

  insert(list: unknown[], index: number, element: unknown): void {
    if (index >= list.length) {
      list[index] = element;
    } else {
      list.splice(index, 0, element);
    }
  },

  /** The key predicates of the contexts; nothing unless each has one. */
  getPredicates(contexts: { getPath(): string }[]): string[] | undefined {
    const predicates = contexts.map((context) => /\([^/]*\)$/.exec(context.getPath())?.[0]);
    return predicates.every((predicate) => predicate !== undefined) ? predicates : undefined;
  },
};
export default values;

// merging what is selected

interface SelectedMerge {
  listeners: ChangeListeners;
  keepsKey?: KeyCheck;
  skipsNoData?: boolean;
}

function mergeSelected(
  merge: SelectedMerge,
  path: string,
  selected: SelectTree,
  target: Entity,
  source: Entity,
): void {
  for (const name of Object.keys(target)) {
    if (isOutdatedAnnotation(name, source) && subtreeOf(selected, name)) {
      delete target[name];
      changes.fireChange(merge.listeners, paths.buildPath(path, name), undefined);
    }
  }

  for (const name of Object.keys(source)) {
    const subtree = isForbiddenName(name) ? undefined : subtreeOf(selected, name);
    if (name === PRIVATE_ANNOTATIONS) {
      takeKey(merge, path, target, source);
    } else if (subtree) {
      mergeMember(merge, paths.buildPath(path, name), subtree, target, source, name);
    }
  }

  if (selected !== true && !merge.skipsNoData) {
    for (const name of Object.keys(selected)) {
      if (name !== '*' && !name.includes('@') && target[name] === undefined) {
        target[name + NO_DATA] = true;
        changes.fireChange(merge.listeners, paths.buildPath(path, name), undefined, true);
      }
    }
  }
}

/** The rows that the server has answered, with what it has yet to hear of. */
function joinRows(
  listeners: ChangeListeners,
  path: string,
  old: EntityList | undefined,
  answer: EntityList,
): EntityList {
  if (old === answer) {
    // all who have asked for it take it over
    return old;
  }
  const { $byPredicate = {} } = answer;
  for (const predicate of Object.keys($byPredicate)) {
    values.restoreUpdatingProperties(old?.$byPredicate?.[predicate], $byPredicate[predicate]);
  }
  if (answer.$count !== answer.length) {
    // rows of the next pages are still in view until these are read again
    answer.$byPredicate = { ...old?.$byPredicate, ...$byPredicate };
  }
  if (!unsavedRows.has(old)) {
    return answer;
  }
  unsavedRows.update(listeners, path, old, answer);
  return old;
}

function isOutdatedAnnotation(name: string, source: Entity): boolean {
  return (
    name.includes('@') &&
    !name.startsWith(PREFIX) &&
    !name.endsWith(UPDATING) &&
    !Object.hasOwn(source, name)
  );
}

/** What is selected below the member: nothing, a part or all of it. Annotations come with their property. */
function subtreeOf(selected: SelectTree, name: string): SelectTree | undefined {
  if (selected === true || name.startsWith('@')) {
    return true;
  }
  if (name in selected) {
    return selected[name];
  }
  const at = name.indexOf('@');
  return at > 0 && name.slice(0, at) in selected ? true : undefined;
}

function takeKey({ keepsKey }: SelectedMerge, path: string, target: Entity, source: Entity): void {
  const predicate = records.getPrivateAnnotation(source, 'predicate');

  if (keepsKey?.(path)) {
    const old = records.getPrivateAnnotation(target, 'predicate');
    if (old !== predicate) {
      throw new Error(`Key predicate of '${path}' changed from ${old} to ${predicate}`);
    }
  } else if (predicate) {
    records.setPrivateAnnotation(target, 'predicate', predicate);
  }
}

function mergeMember(
  merge: SelectedMerge,
  path: string,
  selected: SelectTree,
  target: Entity,
  source: Entity,
  name: string,
): void {
  const { listeners } = merge;
  const value = source[name];
  const old = Object.hasOwn(target, name) ? target[name] : undefined;

  if (Array.isArray(value)) {
    // rows of a creation that has not ended stay
    if (!old?.$postBodyCollection) {
      target[name] = joinRows(listeners, path, old, value);
      changes.fireChange(listeners, path, target[name]);
    }
  } else if (isPlainObject(value) && !name.includes('@')) {
    target[name] = isPlainObject(old) ? old : {};
    mergeSelected(merge, path, selected, target[name], value);
    changes.fireChange(listeners, path, value);
  } else if (target[name + UPDATING]) {
    servedValues.note(target, name, value);
  } else if (value !== old) {
    // the owner of what is being changed exists here already
    target[name] = isPlainObject(old) ? values.restoreUpdatingProperties(old, value) : value;
    if (isPlainObject(old)) {
      changes.fireChanges(listeners, path, old, true);
    } else if (selected === true) {
      changes.fireChange(listeners, path, value);
    }
  }
}
