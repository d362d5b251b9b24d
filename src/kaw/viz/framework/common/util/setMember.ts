/** Writes a member whose name comes from outside; "__proto__" becomes a member like any other. */
function setMember<T>(record: Record<string, T>, name: string, value: T): void {
  if (name === '__proto__') {
    Object.defineProperty(record, name, {
      value,
      enumerable: true,
      writable: true,
      configurable: true,
    });
  } else {
    record[name] = value;
  }
}

export default setMember;
