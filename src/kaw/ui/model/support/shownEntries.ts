/**
 * For which entries of lists an object stands, from its own row up. When entries go, a row may move on to the
 * next one, or a new row gets its id.
 */
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { Context } from '../Context.ts';
import { ListBinding } from '../ListBinding.ts';

export interface ShownEntry {
  context: Context;
  binding: ListBinding;
  /** All those of the list, by which `context` is found again among later ones. */
  siblings: unknown;
}

const shownEntries = {
  of(object: ManagedObject | null | undefined): ShownEntry[] {
    const entries: ShownEntry[] = [];
    for (let child = object; child; child = child.getParent()) {
      const info = child.getParent()?.getBindingInfo(child.sParentAggregationName ?? '');
      const binding = info?.binding;
      const context = binding instanceof ListBinding && child.getBindingContext(info?.model);
      if (context) {
        entries.push({ context, binding, siblings: binding.getEntries() });
      }
    }
    return entries;
  },

  /** Whether one of them has given its place to another entry of its list. A list that was bound anew can't tell. */
  areReplaced: (former: ShownEntry[], present: ShownEntry[]): boolean =>
    former.some(({ context, binding, siblings }, index) => {
      const shown = present[index];
      return (
        shown?.binding === binding && binding.findEntry(context, [shown.context], siblings) < 0
      );
    }),
};

export default shownEntries;
