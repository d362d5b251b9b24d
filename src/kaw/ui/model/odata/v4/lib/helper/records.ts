/**
 * Copies and merges plain data, and keeps what belongs to the client alone apart from it: annotations
 * whose names begin with "@$zt5.", and private ones in a record of their own.
 */
import deepClone from '../../../../../../base/util/deepClone.ts';
import deepEqual from '../../../../../../base/util/deepEqual.ts';
import isEmptyObject from '../../../../../../base/util/isEmptyObject.ts';
import isForbiddenName from '../../../../../../base/util/isForbiddenName.ts';
import isPlainObject from '../../../../../../base/util/isPlainObject.ts';
import asList from '../../../../asList.ts';
import type { ModelData } from '../../../../Model.ts';

const CLIENT_ANNOTATION = '@$zt5.';
const PRIVATE_ANNOTATIONS = '@$zt5._';

type Annotated = Record<string, ModelData>;

const records = {
  isEmptyObject,
  toArray: asList,

  clone<T>(value: T): T {
    return deepClone(value, Number.POSITIVE_INFINITY);
  },

  deepEqual(a: unknown, b: unknown): boolean {
    return deepEqual(a, b, Number.POSITIVE_INFINITY);
  },

  /**
   * Merges the sources into the target, later ones winning, and answers the target. Records are merged
   * member by member; a list takes the place of another, since its elements do not belong together.
   */
  merge<T extends object>(target: T, ...sources: (object | null | undefined)[]): T {
    const result = target as Annotated;

    for (const source of sources) {
      for (const [name, value] of Object.entries(source ?? {})) {
        if (isForbiddenName(name)) {
          continue;
        }
        result[name] = isPlainObject(value)
          ? records.merge(isPlainObject(result[name]) ? result[name] : {}, value)
          : records.clone(value);
      }
    }
    return target;
  },

  /** A copy that may leave the client: without private annotations, or without any of the client's. */
  publicClone<T>(value: T, withoutClientAnnotations?: boolean): T {
    const hidden = withoutClientAnnotations ? CLIENT_ANNOTATION : PRIVATE_ANNOTATIONS;
    const copy = (part: unknown): unknown => {
      if (Array.isArray(part)) {
        return part.map(copy);
      }
      if (!isPlainObject(part)) {
        return part;
      }
      const kept = Object.entries(part).filter(([name]) => !name.includes(hidden));
      return Object.fromEntries(kept.map(([name, member]) => [name, copy(member)]));
    };
    return copy(value) as T;
  },

  getPrivateAnnotation<T = ModelData>(value: object, name: string, defaultValue?: T): T {
    const annotations = (value as Annotated)[PRIVATE_ANNOTATIONS];
    return annotations && name in annotations ? annotations[name] : (defaultValue as T);
  },

  hasPrivateAnnotation(value: object, name: string): boolean {
    return name in ((value as Annotated)[PRIVATE_ANNOTATIONS] ?? {});
  },

  setPrivateAnnotation(value: object, name: string, annotation: unknown): void {
    const annotations = ((value as Annotated)[PRIVATE_ANNOTATIONS] ??= {});
    annotations[name] = annotation;
  },

  deletePrivateAnnotation(value: object, name: string): void {
    delete (value as Annotated)[PRIVATE_ANNOTATIONS]?.[name];
  },
};
export default records;
