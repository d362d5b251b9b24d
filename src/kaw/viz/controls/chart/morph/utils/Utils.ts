type Comparable = number | string | Date;

const PREFIX = 'mgen_';
let count = 0;

const Utils = {
  /** Such as "array" or "date"; what is null or absent has names of its own. */
  type(value: unknown): string {
    return Object.prototype.toString.call(value).slice('[object '.length, -1).toLowerCase();
  },

  isFunction: (value: unknown): value is (...given: never[]) => unknown =>
    Utils.type(value) === 'function',
  isBoolean: (value: unknown): value is boolean => Utils.type(value) === 'boolean',
  isString: (value: unknown): value is string => Utils.type(value) === 'string',
  isArray: (value: unknown): value is unknown[] => Utils.type(value) === 'array',
  isNumber: (value: unknown): value is number => Utils.type(value) === 'number',
  isRegExp: (value: unknown): value is RegExp => Utils.type(value) === 'regexp',

  genUID(): string {
    const id = PREFIX + count;
    count += 1;
    return id;
  },

  /** Sorts the records in place by what they have under the key. */
  sortArrayOn(list: unknown, key: unknown, isDescending?: boolean): void {
    if (Utils.isArray(list) && Utils.isString(key)) {
      const direction = isDescending ? -1 : 1;
      const records = list as Record<string, Comparable>[];
      records.sort((one, other) => direction * compare(one[key], other[key]));
    }
  },

  noop(): void {},
};

function compare(one: Comparable, other: Comparable): number {
  return Number(one > other) - Number(one < other);
}

export default Utils;
