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
    return new Sorter(order?.path ?? '', order?.dir === 'DESC', (context) =>
      resolveTitle(title, context, control),
    );
  },
};

export default SorterHelper;

function resolveTitle(title: unknown, context: Context, control?: ManagedObject): unknown {
  const model = context.getModel();
  const names = BindingHelper.isBindingInfo(title) ? BindingHelper.getModelNames(title) : [];
  if (!control || !names.some(Boolean)) {
    return BindingResolver.resolveValue(title, model, context.getPath());
  }
  const own = names.find((name) => control.getModel(name) === model);
  return BindingResolver.resolveValue(title, control, (own ? `${own}>` : '') + context.getPath());
}
