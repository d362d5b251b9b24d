/** A list as it is, a single value as a list of one, nothing as an empty list. */
function asList<T>(value: T | T[] | null | undefined): T[] {
  if (Array.isArray(value)) {
    return value;
  }
  return value ? [value] : [];
}

export default asList;
