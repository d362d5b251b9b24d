import isForbiddenName from '../../../../base/util/isForbiddenName.ts';
import fillPlaceholders from '../../../framework/common/util/fillPlaceholders.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import OSUtil from './OSUtil.ts';

type Data = PropertyTree;

const ENCODED = '_encoded';

/** What all authoring controls do with plain data, texts, events and timers. */
const Utils = {
  /** The id of the object that aggregates the one of the given id. */
  encode: (id: string, aggregation: string): string => `${id}${ENCODED}${aggregation}`,

  /** The first of the list is the id of what is aggregated, or an id that was not encoded. */
  decode: (id: string): string[] => id.split(ENCODED),

  isArray: Array.isArray,
  isString: (value: unknown): value is string => typeof value === 'string',
  isNumber: (value: unknown): value is number => typeof value === 'number',
  isBoolean: (value: unknown): value is boolean => typeof value === 'boolean',
  isFunction: (value: unknown): value is (...args: unknown[]) => unknown =>
    typeof value === 'function',
  isExist: <T>(value: T | null | undefined): value is T => value !== null && value !== undefined,
  isIE: OSUtil.isIE,

  /** On the page; of the first finger where there are several. */
  getEventPosition(event: { originalEvent?: unknown; pageX?: number; pageY?: number }): {
    pageX?: number;
    pageY?: number;
  } {
    const { targetTouches } = (event.originalEvent ?? {}) as Partial<TouchEvent>;
    const { pageX, pageY } = targetTouches?.[0] ?? event;
    return { pageX, pageY };
  },

  /** A deep copy of data. Instances of classes become plain records. */
  clone<T>(value: T): T {
    if (Array.isArray(value)) {
      return value.map(Utils.clone) as T;
    }
    return isRecord(value) ? (copyInto({}, value) as T) : value;
  },

  /** Converts one value or each of a list. Null stands for none. */
  // biome-ignore lint/suspicious/noExplicitAny: one value or a list, as it is given
  toJSON<T, J>(value: T | readonly T[] | null | undefined, convert: (value: T) => J): any {
    return convertAll(value, convert) ?? null;
  },

  // biome-ignore lint/suspicious/noExplicitAny: one value or a list, as it is given
  fromJSON<J, T>(json: J | readonly J[] | null | undefined, convert: (json: J) => T): any {
    return convertAll(json, convert);
  },

  /** A copy of the base with the patch in it. Lists are replaced, records merged. */
  updateJSON(base: Data | null | undefined, patch: Data | null | undefined): Data {
    return mergeInto(Utils.clone(base ?? {}), patch ?? {});
  },

  deepEqual(a: unknown, b: unknown): boolean {
    if (!isRecord(a) || !isRecord(b)) {
      return a === b;
    }
    const names = Object.keys(a);
    return (
      names.length === Object.keys(b).length &&
      names.every((name) => Object.hasOwn(b, name) && Utils.deepEqual(a[name], b[name]))
    );
  },

  /** Whether the two have a member in common, with its value. */
  hasCommonKeyValue(a: unknown, b: unknown): boolean {
    return (
      isRecord(a) &&
      isRecord(b) &&
      Object.keys(a).some((name) => Object.hasOwn(b, name) && Utils.deepEqual(a[name], b[name]))
    );
  },

  /** Puts the values into the places "{0}", "{1}" and so on of a text. */
  substitute: (text: string, ...values: unknown[]): string => fillPlaceholders(text, values),

  /** For each field "_name" an operation `name`, which reads it, or writes it and answers its owner. */
  genGetterSetters(members: object, fields: readonly string[]): void {
    for (const field of fields) {
      (members as Data)[field.replace(/^_/, '')] = function (this: Data, ...given: unknown[]) {
        if (given.length === 0) {
          return this[field];
        }
        this[field] = given[0];
        return this;
      };
    }
  },

  /** Answers what `clearTimeout` takes. */
  defer: (task: () => void) => Utils.delay(task, 0),
  delay: (task: () => void, milliseconds: number) => setTimeout(task, milliseconds),

  /** Whether all are feed items. A map has a list of them for each layer. */
  isArrayOfFeedItem: (value: unknown): boolean =>
    isListOf(value, 'kaw.viz.controls.common.feeds.FeedItem'),

  isArrayOfAnalysisObject: (value: unknown): boolean =>
    isListOf(value, 'kaw.viz.controls.common.feeds.AnalysisObject'),

  /** Draws all parts of the picture that the element holds in one colour. */
  setSVGColor(element: Element, color: string): void {
    for (const part of element.querySelectorAll<SVGElement>('svg, svg *')) {
      for (const property of ['fill', 'stroke']) {
        const present = part.style.getPropertyValue(property) || part.getAttribute(property);
        if (present && present !== 'none') {
          part.style.setProperty(property, color);
        }
      }
    }
  },
};

function isRecord(value: unknown): value is Data {
  return typeof value === 'object' && value !== null;
}

function namesOf(value: Data): string[] {
  return Object.keys(value).filter((name) => !isForbiddenName(name));
}

function copyInto(copy: Data, value: Data): Data {
  for (const name of namesOf(value)) {
    copy[name] = Utils.clone(value[name]);
  }
  return copy;
}

function mergeInto(target: Data, patch: Data): Data {
  for (const name of namesOf(patch)) {
    const value = patch[name];

    if (isRecord(value) && !Array.isArray(value)) {
      const present = target[name];
      target[name] = mergeInto(isRecord(present) ? present : {}, value);
    } else if (value !== undefined) {
      target[name] = Utils.clone(value);
    }
  }
  return target;
}

function convertAll<T, R>(
  value: T | readonly T[] | null | undefined,
  convert: (value: T) => R,
): R | R[] | undefined {
  if (Array.isArray(value)) {
    return value.map((element) => convert(element));
  }
  return value ? convert(value as T) : undefined;
}

function isListOf(value: unknown, className: string): boolean {
  return (
    Array.isArray(value) &&
    value.every((element) => element?.__className === className || isListOf(element, className))
  );
}

export default Utils;
