/** Sorts the data of client models. */
import { Sorter } from './Sorter.ts';

const SorterProcessor = {
  /** The entries in a new list; those that are equal for all sorters keep their order. */
  apply<T>(entries: T[], sorters: Sorter[], getValue: (entry: T, path: string) => unknown): T[] {
    if (!sorters.length) {
      return entries.slice();
    }

    const criteria = sorters.map((sorter) => ({
      values: new Map(entries.map((entry) => [entry, getValue(entry, sorter.getPath())])),
      compare: sorter.getComparator() ?? Sorter.defaultComparator,
      direction: sorter.isDescending() ? -1 : 1,
    }));
    return entries.slice().sort((a, b) => {
      for (const { values, compare, direction } of criteria) {
        const order = compare(values.get(a), values.get(b));
        if (order) {
          return order * direction;
        }
      }
      return 0;
    });
  },
};
export default SorterProcessor;
