/** What a query takes: the fields, each with true. */
function fieldsOf(...names: readonly string[]): Record<string, boolean> {
  return Object.fromEntries(names.map((name) => [name, true]));
}

export default fieldsOf;
