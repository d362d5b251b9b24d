/**
 * What is selected in a target filter: the keys of the values by the paths of their columns. Both come from
 * the application's data, so the records have no inherited members that a name could meet.
 */
export type FiltersSet = Record<string, Record<string, object>>;

const filtersSets = {
  create(selections: Iterable<[path: string, keys: string[]]>): FiltersSet {
    const set: FiltersSet = Object.create(null);
    for (const [path, keys] of selections) {
      set[path] = Object.create(null);
      for (const key of keys) {
        set[path][key] = Object.create(null);
      }
    }
    return set;
  },

  areEqual(a: object, b: object): boolean {
    const members = Object.entries(a);
    return (
      members.length === Object.keys(b).length &&
      members.every(
        ([name, value]) =>
          Object.hasOwn(b, name) &&
          filtersSets.areEqual(value, (b as Record<string, object>)[name]),
      )
    );
  },
};

export default filtersSets;
