/** Where the entries of a list's children are by now, when others have come or gone. */
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { Context } from '../Context.ts';
import type { ListBinding } from '../ListBinding.ts';
import type { MaybeContext } from '../Model.ts';
import findChanged from './findChanged.ts';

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
    const taken = new Set<number>();
    const take = (place: number) => {
      const isFree = !taken.has(place);
      taken.add(place);
      return isFree ? place : -1;
    };
    const shown = children.map((child) => child.getBindingContext(modelName));
    const places = shown.map((context) =>
      context ? take(entryPlaces.find(binding, context, contexts)) : -1,
    );

    const before = followed.get(binding);
    if (!Array.isArray(before) || !places.includes(-1)) {
      return places;
    }
    const entries = contexts.map((context) => context.getObject());
    const formerOf = (context: MaybeContext) => {
      const [, list, name] = /^(.*)\/(.*)$/.exec(context?.getPath() ?? '') ?? [];
      // a list of another record may have entries with the same keys
      return list === binding.getResolvedPath()?.replace(/\/$/, '') && before[Number(name)];
    };
    return places.map((place, index) =>
      place < 0 ? take(findChanged(formerOf(shown[index]), before, entries)) : place,
    );
  },

  /** To be called when the children have followed a list. */
  remember(binding: ListBinding): void {
    followed.set(binding, binding.getEntries());
  },

  isFollowed: (binding: ListBinding): boolean => followed.has(binding),
};

export default entryPlaces;
