/** What happens to a part while it is being created together with the entity above it. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import type { Entity } from '../lib/cache/types.ts';
import createdParts from '../list/createdParts.ts';

const savedPart = {
  /** Settles when the part is a row of its own, or the server has refused both. */
  findMeanwhile(context: Context): SyncPromise<Context> | undefined {
    const list = context.getList();
    const entity: Entity | undefined = list?.isTransient() ? context.getValue() : undefined;
    return (
      entity &&
      savedPart
        .whileSaving(list!.oContext as Context, entity)
        // of several lists that show it, one goes on with the part
        ?.then(() => _Helper.getPrivateAnnotation(entity, 'context', context))
    );
  },

  /** Settles when the parts of an entity that is on its way are rows of their own, or the server has refused it. */
  whileSaving(owner: Context, entity: Entity = owner.getValue() ?? {}) {
    const marker = _Helper.getPrivateAnnotation<unknown>(entity, 'transient');
    if (!SyncPromise.isThenable(marker)) {
      return undefined;
    }
    const owners = findOwners(owner).map((each) => [each, each.getValue() as Entity] as const);
    return SyncPromise.resolve(Promise.resolve(marker)).then((isSaved) =>
      isSaved
        ? owners.reduce(
            (above, each) => above.then(() => whenTakenOver(...each)),
            SyncPromise.resolve<unknown>(undefined),
          )
        : undefined,
    );
  },
};
export default savedPart;

/** From the row whose POST takes all others along. */
function findOwners(context: Context): Context[] {
  const list = context.getList();
  return [...(list?.isTransient() ? findOwners(list.oContext as Context) : []), context];
}

/** Where the page has gone on meanwhile, the entity has another context. */
function whenTakenOver(owner: Context, entity: Entity): SyncPromise<unknown> {
  const context: Context = _Helper.getPrivateAnnotation(entity, 'context', owner);
  return SyncPromise.resolve(context.oSyncCreatePromise).then(() =>
    createdParts.whenTakenOver(context),
  );
}
