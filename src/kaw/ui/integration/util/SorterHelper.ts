import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { Context } from '../../model/Context.ts';
import { Sorter } from '../../model/Sorter.ts';
import BindingHelper from './BindingHelper.ts';
import BindingResolver from './BindingResolver.ts';

/** How the items of a list or table are grouped. */
export interface GroupConfiguration {
  /** The heading of an entry's group. */
  title?: unknown;
  /** The path by which the entries are sorted, and "ASC" (by default) or "DESC". */
  order?: { path?: string; dir?: string };
}

const SorterHelper = {
  /**
   * Sorts by the group's order; items whose titles are the same form a group of that name. The models
   * that a title names, such as that of the texts, are those of the control.
   */
  getGroupSorter({ title, order }: GroupConfiguration, control?: ManagedObject): Sorter {
    const isDescending = order?.dir === 'DESC';
    const group = (context: Context) => resolveTitle(title, context, control);
    return new Sorter(order?.path ?? '', isDescending, group, isDescending ? compareForEnd : null);
  },
};

export default SorterHelper;

/** The sorter turns the result round. Entries without a value come last all the same, so that a cut list is of others. */
function compareForEnd(a: unknown, b: unknown): number {
  const isOneAbsent = ((a ?? null) === null) !== ((b ?? null) === null);
  return isOneAbsent ? Sorter.defaultComparator(b, a) : Sorter.defaultComparator(a, b);
}

function resolveTitle(title: unknown, context: Context, control?: ManagedObject): unknown {
  const model = context.getModel();
  const names = BindingHelper.isBindingInfo(title) ? BindingHelper.getModelNames(title) : [];
  if (!control || !names.some(Boolean)) {
    return BindingResolver.resolveValue(title, model, context.getPath());
  }
  const own = names.find((name) => control.getModel(name) === model);
  return BindingResolver.resolveValue(title, control, (own ? `${own}>` : '') + context.getPath());
}
