/** Has a header set. The engine's own error would quote the value, which can be a token. */
function setHeader(name: string, value: string, set: (name: string, value: string) => void): void {
  try {
    set(name, value);
  } catch {
    throw new TypeError(`The header "${name}" has a name or value that can't be sent`);
  }
}

export default setHeader;
