/** The type tests that the utilities of the shell share. */
const type = {
  isArray: (value: unknown): value is unknown[] => Array.isArray(value),

  /** By the class tag, so an instance of a class counts too. */
  isPlainObject: (value: unknown): value is Record<string, unknown> =>
    Object.prototype.toString.call(value) === '[object Object]',

  /** Null is a value. */
  isDefined: <Value>(value: Value | undefined): value is Value => value !== undefined,
};

export default type;
