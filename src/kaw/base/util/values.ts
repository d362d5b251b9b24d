/** The values of the object's own members; none when there is no object. */
function values<T>(object: Readonly<Record<string, T>> | null | undefined): T[] {
  return object ? Object.values(object) : [];
}

export default values;
