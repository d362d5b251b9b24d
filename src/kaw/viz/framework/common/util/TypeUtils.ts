import isEmpty from '../../../../base/util/isEmptyObject.ts';
import isPlain from '../../../../base/util/isPlainObject.ts';

/** Tests on values. The engine uses those that the language lacks; outside authors find all of them. */
const TypeUtils = {
  isArray: Array.isArray,

  isNaN: Number.isNaN,

  isFunction(value: unknown): boolean {
    return typeof value === 'function';
  },

  isString(value: unknown): value is string {
    return typeof value === 'string';
  },

  isObject(value: unknown): value is object {
    return typeof value === 'object' && value !== null;
  },

  /** A plain record, unless it stands for a node of a document or for a window, which has timers. */
  // biome-ignore lint/suspicious/noExplicitAny: the members are not looked at
  isPlainObject(value: unknown): value is Record<string, any> {
    return isPlain(value) && !value.nodeType && typeof value.setInterval !== 'function';
  },

  /** An object without members. */
  isEmptyObject(value: unknown): boolean {
    return TypeUtils.isObject(value) && isEmpty(value);
  },

  /** Neither null nor undefined. */
  isExist<T>(value: T): value is NonNullable<T> {
    return value !== null && value !== undefined;
  },

  isNonEmptyString(value: unknown): value is string {
    return typeof value === 'string' && value !== '';
  },

  /** A finite number. */
  isNumber(value: unknown): value is number {
    return Number.isFinite(value);
  },

  /** A finite number, or a text that reads as one. */
  isNumeric(value: unknown): boolean {
    return typeof value === 'string'
      ? value.trim() !== '' && Number.isFinite(Number(value))
      : Number.isFinite(value);
  },
};

export default TypeUtils;
