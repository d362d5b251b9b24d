/** Where the entries of a list's children are by now, when others have come or gone. */
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { Context } from '../Context.ts';
import type { ListBinding } from '../ListBinding.ts';
import matchEntries from './matchEntries.ts';

/** The entries of list bindings when children followed them last. */
const followed = new WeakMap<ListBinding, unknown>();

const entryPlaces = {
  /** Among the present entries; -1 when it is gone. */
  find: (binding: ListBinding, context: Context, contexts: Context[]): number =>
    binding.findEntry(context, contexts, followed.get(binding)),

  /** As `find`, for all children. No two have the same place. */
  findAll(
    binding: ListBinding,
    children: ManagedObject[],
    contexts: Context[],
    modelName: string | undefined,
  ): number[] {
    const findPlace = placesInArray(binding, contexts);
    const taken = new Set<number>();
    return children.map((child) => {
      const context = child.getBindingContext(modelName);
      const place = !context
        ? -1
        : (findPlace?.(context) ?? entryPlaces.find(binding, context, contexts));
      const isFree = !taken.has(place);
      taken.add(place);
      return isFree ? place : -1;
    });
  },

  /** To be called when the children have followed a list. */
  remember(binding: ListBinding): void {
    followed.set(binding, binding.getEntries());
  },

  isFollowed: (binding: ListBinding): boolean => followed.has(binding),
};

/** Where paths name places in an array, all entries are compared at once, which long lists need. */
function placesInArray(
  binding: ListBinding,
  contexts: Context[],
): ((context: Context) => number) | undefined {
  const [before, entries] = [followed.get(binding), binding.getEntries()];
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
