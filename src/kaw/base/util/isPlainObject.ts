/** Whether the value is a plain record: made by a literal, by `Object`, or without prototype. */
// biome-ignore lint/suspicious/noExplicitAny: a record can hold anything
function isPlainObject(value: unknown): value is Record<string, any> {
  if (typeof value !== 'object' || Object.prototype.toString.call(value) !== '[object Object]') {
    return false;
  }
  const prototype = Object.getPrototypeOf(value);
  // a record of another realm has that realm's Object.prototype, which has no prototype either
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}

export default isPlainObject;
