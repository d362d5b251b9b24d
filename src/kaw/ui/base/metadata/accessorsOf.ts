/** The accessors that a class gets from its metadata, for those who have their names from there. */
type Accessors = Record<string, (...args: unknown[]) => any>;

function accessorsOf(object: object): Accessors {
  return object as Accessors;
}
export default accessorsOf;
