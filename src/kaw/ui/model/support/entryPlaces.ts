/** Where the entries of a list's children are by now, when others have come or gone. */
import type { AggregationBindingInfo } from '../../base/bindingRecords.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { Context } from '../Context.ts';
import type { ListBinding } from '../ListBinding.ts';
import matchEntries from './matchEntries.ts';

interface Followed {
  binding: ListBinding;
  /** As they were then. */
  entries: unknown;
}

/** What children followed last. They outlast their binding when their model is replaced by one with later data. */
const followed = new WeakMap<AggregationBindingInfo, Followed>();

const entryPlaces = {
  /** That of the child's entry among the present ones; -1 when it is gone. */
  find(
    info: AggregationBindingInfo,
    child: ManagedObject,
    contexts: Context[],
    findPlace = (context: Context) =>
      (info.binding as ListBinding).findEntry(context, contexts, followed.get(info)?.entries),
  ): number {
    const typed = entryPlaces.findTyped(info, child);
    if (typed) {
      return contexts.indexOf(typed);
    }
    const context = child.getBindingContext(info.model);
    const place = context ? findPlace(context) : -1;
    // asked each time, as it is known by what it was at the last change
    const entered = child._findEnteredEntry?.(info.model, info.binding!.getModel());
    // the record around the list may have moved
    return place < 0 && entered ? contexts.indexOf(entered) : place;
  },

  /**
   * The context that the child's entry has by now if the user is typing there. In JSON and XML data, where paths are
   * places, the field knows it also on another page, outside of the filters, and where the record around the list has
   * moved.
   */
  findTyped: (info: AggregationBindingInfo, child: ManagedObject): Context | undefined =>
    child._findTypedEntry?.(info.model, info.binding!.getModel()),

  /** As `find`, for all children. No two have the same place. */
  findAll(info: AggregationBindingInfo, children: ManagedObject[], contexts: Context[]): number[] {
    const findPlace = placesInArray(info, contexts);
    const taken = new Set<number>();
    return children.map((child) => {
      const place = entryPlaces.find(info, child, contexts, findPlace);
      const isFree = !taken.has(place);
      taken.add(place);
      return isFree ? place : -1;
    });
  },

  /** To be called when the children have followed a list. */
  remember(info: AggregationBindingInfo, binding: ListBinding): void {
    followed.set(info, { binding, entries: binding.getEntries() });
  },

  /** Whether the children were made for the present binding. */
  isFollowed: (info: AggregationBindingInfo): boolean =>
    followed.get(info)?.binding === info.binding,
};

/** Where paths name places in an array, all entries are compared at once, which long lists need. */
function placesInArray(
  info: AggregationBindingInfo,
  contexts: Context[],
): ((context: Context) => number) | undefined {
  const binding = info.binding as ListBinding;
  const [before, entries] = [followed.get(info)?.entries, binding.getEntries()];
  if (!Array.isArray(before) || !Array.isArray(entries)) {
    return undefined;
  }

  const list = `${binding.getResolvedPath()?.replace(/\/$/, '')}/`;
  const present = matchEntries(before, entries);
  const indexes = new Map(contexts.map((context, index) => [context.getPath(), index]));
  return (context) => {
    const path = context.getPath();
    // a list of another record may have entries with the same keys
    const name = path.startsWith(list) ? path.slice(list.length) : '-1';
    return indexes.get(list + present[Number(name)]) ?? -1;
  };
}

export default entryPlaces;
