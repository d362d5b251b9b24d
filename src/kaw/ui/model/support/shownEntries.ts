/**
 * For which entries of lists an object stands, from its own row up. When entries go, a row may move on to the
 * next one, or a new row gets its id.
 */
import type { AggregationBindingInfo } from '../../base/bindingRecords.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import RenderingScheduler from '../../core/RenderingScheduler.ts';
import type { Context } from '../Context.ts';
import { ListBinding } from '../ListBinding.ts';
import entryPlaces from './entryPlaces.ts';

export interface ShownEntry {
  context: Context;
  binding: ListBinding;
  /** All those of the list, by which `context` is found again among later ones. */
  siblings: unknown;
}

/** What the user sees in place of the present entries, by the ids of rows, until the document has followed. */
const inView = new Map<string, ShownEntry>();

const shownEntries = {
  /** To be called when a list has changed and its rows are about to follow. */
  keepInView(rows: ManagedObject[], info: AggregationBindingInfo): void {
    const { binding, model } = info;
    if (!(binding instanceof ListBinding)) {
      return;
    }
    const siblings = entryPlaces.getFormer(info);
    for (const row of rows) {
      const context = row.getBindingContext(model);
      if (context && !inView.has(row.getId())) {
        if (!inView.size) {
          RenderingScheduler.addPostrenderingTask(() => inView.clear());
        }
        inView.set(row.getId(), { context, binding, siblings });
      }
    }
  },

  /** With `isSeen`, those that stand in the document, which follows a change a moment later. */
  of(object: ManagedObject | null | undefined, isSeen = false): ShownEntry[] {
    const entries: ShownEntry[] = [];
    for (let child = object; child; child = child.getParent()) {
      const info = child.getParent()?.getBindingInfo(child.sParentAggregationName ?? '');
      const binding = info?.binding;
      const context = binding instanceof ListBinding && child.getBindingContext(info?.model);
      if (context) {
        const seen = isSeen && inView.get(child.getId());
        entries.push(seen || { context, binding, siblings: binding.getEntries() });
      }
    }
    return entries;
  },

  /** Whether its user still sees another entry there. */
  isAhead: (object: ManagedObject): boolean =>
    shownEntries.areReplaced(shownEntries.of(object, true), shownEntries.of(object)),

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
