/** A service that has no record can answer with null, with no content or, where it can't tell them apart, an empty list. */
function isNoRecord(value: unknown): boolean {
  return (value ?? '') === '' || (Array.isArray(value) && value.length === 0);
}

export default isNoRecord;
