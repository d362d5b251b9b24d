/**
 * Calls back with key and value of each element of a list or member of an object, in order, and ends
 * when the callback answers false. The value is also the receiver.
 */
function each<T>(list: ArrayLike<T>, callback: (index: number, value: T) => unknown): typeof list;
function each<T extends object>(
  object: T,
  callback: (name: Extract<keyof T, string>, value: T[keyof T]) => unknown,
): T;
function each(object: any, callback: (key: any, value: any) => unknown): unknown {
  const isList = Array.isArray(object) || typeof object?.length === 'number';
  const keys = isList ? Array.from(object, (_value, index) => index) : Object.keys(object ?? {});

  for (const key of keys) {
    if (callback.call(object[key], key, object[key]) === false) {
      break;
    }
  }
  return object;
}

export default each;
