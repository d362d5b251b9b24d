/** The accessors that a class gets from its metadata, for those who have their names from there. */
// biome-ignore lint/suspicious/noExplicitAny: each setting has a type of its own
type Accessors = Record<string, (...args: unknown[]) => any>;

function accessorsOf(object: object): Accessors {
  return object as Accessors;
}
export default accessorsOf;
