/** The tests on values that the language lacks. */
const TypeUtils = {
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
