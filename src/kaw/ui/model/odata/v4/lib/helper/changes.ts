/**
 * Tells bindings and contexts what changes in cached data. Each listener registers for one path and
 * hears of that path alone: who listens to "('1')" does not hear of "('1')/Name". Only who listens to
 * ANY_PATH hears of all.
 */

import isForbiddenName from '../../../../../../base/util/isForbiddenName.ts';
import isPlainObject from '../../../../../../base/util/isPlainObject.ts';
import type { ModelData } from '../../../../Model.ts';
import clientAnnotations from '../clientAnnotations.ts';
import paths from './paths.ts';

export interface ChangeListener {
  /** The second argument is given when a selected property turned out to have no data. */
  onChange(value?: unknown, hasNoData?: boolean): void;
  /** Called when it begins to listen, with what ends that. */
  onRegistered?(deregister: () => void): void;
}

/** By path, relative to what holds the listeners; in the order of their registration. */
export type ChangeListeners = Record<string, ChangeListener[]>;

type Data = Record<string, ModelData>;

const { PRIVATE: PRIVATE_ANNOTATIONS } = clientAnnotations;

const changes = {
  ANY_PATH: '*',

  registerChangeListener(
    owner: { mChangeListeners: ChangeListeners },
    path: string,
    listener?: ChangeListener | null,
  ): void {
    if (listener) {
      const listeners = owner.mChangeListeners;
      if (!Object.hasOwn(listeners, path)) {
        listeners[path] = [];
      }
      listeners[path].push(listener);
    }
  },

  fireChange(
    listeners: ChangeListeners,
    path: string,
    value?: unknown,
    ...hasNoData: [flag?: boolean]
  ): void {
    for (const key of [path, changes.ANY_PATH]) {
      // a listener may leave while it is told
      for (const listener of Object.hasOwn(listeners, key) ? [...listeners[key]] : []) {
        listener.onChange(value, ...hasNoData);
      }
    }
  },

  /** Tells of all that the value holds, the innermost first, or that all of it has gone. */
  fireChanges(listeners: ChangeListeners, path: string, value: Data, isRemoved?: boolean): void {
    for (const name of namesOf(value)) {
      const member = value[name];
      const memberPath = paths.buildPath(path, name);
      if (isPlainObject(member)) {
        changes.fireChanges(listeners, memberPath, member, isRemoved);
      } else {
        changes.fireChange(listeners, memberPath, isRemoved ? undefined : member);
      }
    }
    changes.fireChange(listeners, path, isRemoved ? undefined : value);
  },

  /** Tells of each value that differs. What has gone is told as null, unless `keepsAbsent`. */
  informAll(
    listeners: ChangeListeners,
    path: string,
    before: unknown,
    after: unknown,
    keepsAbsent?: boolean,
  ): void {
    if (before === after) {
      return;
    }
    const old = isPlainObject(before) ? before : {};
    const current = isPlainObject(after) ? after : undefined;

    for (const name of namesOf(current ?? {})) {
      const member = Object.hasOwn(old, name) ? old[name] : undefined;
      changes.informAll(
        listeners,
        paths.buildPath(path, name),
        member,
        current![name],
        keepsAbsent,
      );
    }
    if (!current) {
      changes.fireChange(listeners, path, after === undefined && !keepsAbsent ? null : after);
    }
    for (const name of namesOf(old)) {
      if (!current || !Object.hasOwn(current, name)) {
        const memberPath = paths.buildPath(path, name);
        changes.informAll(listeners, memberPath, old[name], undefined, keepsAbsent);
      }
    }
  },

  /** Merges the source into the target, and tells of what is different then. */
  updateAll(listeners: ChangeListeners, path: string, target: Data, source: Data): void {
    for (const name of Object.keys(source)) {
      if (isForbiddenName(name)) {
        continue;
      }
      const value = source[name];
      const old = target[name];
      const memberPath = paths.buildPath(path, name);

      if (name === PRIVATE_ANNOTATIONS) {
        target[name] = { ...old, ...value };
      } else if (isPlainObject(value)) {
        target[name] = isPlainObject(old) ? old : {};
        changes.updateAll(listeners, memberPath, target[name], value);
        if (target[name] !== old) {
          changes.fireChange(listeners, memberPath, target[name]);
        }
      } else if (old !== value) {
        target[name] = value;
        if (isPlainObject(old)) {
          changes.fireChanges(listeners, memberPath, old, true);
        } else {
          changes.fireChange(listeners, memberPath, value);
        }
      }
    }
  },

  setCount(
    listeners: ChangeListeners,
    path: string,
    collection: { $count?: number },
    count: number | undefined,
  ): void {
    collection.$count = count;
    changes.fireChange(listeners, paths.buildPath(path, '$count'), count);
  },

  /** A count that is not known stays so. */
  addToCount(
    listeners: ChangeListeners,
    path: string,
    collection: { $count?: number },
    difference: number,
  ): void {
    if (collection.$count !== undefined) {
      changes.setCount(listeners, path, collection, collection.$count + difference);
    }
  },
};
export default changes;

/** Private annotations are nobody's business, and can lead around in circles. */
function namesOf(data: Data): string[] {
  return Object.keys(data).filter((name) => name !== PRIVATE_ANNOTATIONS);
}
