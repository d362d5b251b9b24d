import { Sorter } from '../../model/Sorter.ts';
import BindingResolver from './BindingResolver.ts';

/** How the items of a list or table are grouped. */
export interface GroupConfiguration {
  title?: unknown;
  order?: { path?: string; dir?: string };
}

const SorterHelper = {
  /** Sorts by the group's order; items whose titles are the same form a group of that name. */
  getGroupSorter({ title, order }: GroupConfiguration): Sorter {
    return new Sorter(order?.path ?? '', order?.dir === 'DESC', (context) =>
      BindingResolver.resolveValue(title, context.getModel(), context.getPath()),
    );
  },
};

export default SorterHelper;
