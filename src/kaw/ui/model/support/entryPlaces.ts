/** Where the entries of a list's children are by now, when others have come or gone. */
import type { AggregationBindingInfo } from '../../base/bindingRecords.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { Context } from '../Context.ts';
import type { ListBinding } from '../ListBinding.ts';
import { EntryPlace } from './EntryPlace.ts';
import matchEntries from './matchEntries.ts';

interface Followed {
  binding: ListBinding;
  path: string;
  /** Of the list, where paths are places: the record around it may move. */
  place: EntryPlace | undefined;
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
    findPlace = placesIn(info, contexts),
  ): number {
    const typed = entryPlaces.findTyped(info, child);
    if (typed) {
      return contexts.indexOf(typed);
    }
    const context = child.getBindingContext(info.model);
    return context ? findPlace(context) : -1;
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
    const findPlace = placesIn(info, contexts);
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
    const path = binding.getResolvedPath() ?? '';
    const model = EntryPlace.asPlacing(binding.getModel());
    const place = model && path ? new EntryPlace(path, model) : undefined;
    followed.set(info, { binding, path, place, entries: binding.getEntries() });
  },

  /** All entries of the list when the children followed it last. */
  getFormer: (info: AggregationBindingInfo): unknown => followed.get(info)?.entries,

  /** The present path of the list that the children followed last, where others have moved the record around it. */
  findMoved(info: AggregationBindingInfo): string | undefined {
    const former = followed.get(info);
    const binding = info.binding as ListBinding;
    const model = EntryPlace.asPlacing(binding.getModel());
    const path = model && binding.isRelative() ? former?.place?.find(model) : undefined;
    return path === former?.path ? undefined : path;
  },

  /** Whether the children were made for the present binding. */
  isFollowed: (info: AggregationBindingInfo): boolean =>
    followed.get(info)?.binding === info.binding,
};

/** Where paths name places in an array, all entries are compared at once, which long lists need. */
function placesIn(info: AggregationBindingInfo, contexts: Context[]): (context: Context) => number {
  const binding = info.binding as ListBinding;
  const [former, entries] = [followed.get(info), binding.getEntries()];
  const before = former?.entries;
  if (!former || !Array.isArray(before) || !Array.isArray(entries)) {
    return (context) => binding.findEntry(context, contexts, before);
  }

  const path = binding.getResolvedPath() ?? '';
  const model = EntryPlace.asPlacing(binding.getModel());
  // a list of another record may have entries with the same keys
  const isSame = !model || former.place?.find(model) === path;
  const present = isSame ? matchEntries(before, entries) : [];
  const [start, list] = [former.path, path].map((each) => `${each.replace(/\/$/, '')}/`);
  const indexes = new Map(contexts.map((context, index) => [context.getPath(), index]));
  return (context) => {
    const shown = context.getPath();
    const name = shown.startsWith(start!) ? shown.slice(start!.length) : '-1';
    return indexes.get(list + present[Number(name)]) ?? -1;
  };
}

export default entryPlaces;
