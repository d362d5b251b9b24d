/** What happens to a part while it is being created together with the entity above it. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import type { Entity } from '../lib/cache/types.ts';
import createdParts from '../list/createdParts.ts';

const savedPart = {
  /** Settles when the part is a row of its own, or the server has refused both. */
  findMeanwhile(context: Context): SyncPromise<Context> | undefined {
    const entity: Entity = (context.getList()?.isTransient() && context.getValue()) || {};
    return (
      savedPart
        .whileSaving(context, entity)
        // of several lists that show it, one goes on with the part
        ?.then(() => _Helper.getPrivateAnnotation(entity, 'context', context))
    );
  },

  /** Settles when the parts of what is on its way are rows of their own, or the server has refused it. */
  whileSaving(context: Context, entity: Entity = context.getValue() ?? {}) {
    const marker = _Helper.getPrivateAnnotation<unknown>(entity, 'transient');
    if (!SyncPromise.isThenable(marker)) {
      return undefined;
    }
    const owner = findOwner(context);
    const { oSyncCreatePromise: creation } = owner;
    return SyncPromise.resolve(Promise.resolve(marker))
      .then((isSaved): unknown => (isSaved ? creation : undefined))
      .then(() => createdParts.whenTakenOver(owner));
  },
};
export default savedPart;

/** The row whose POST takes all others along. */
function findOwner(context: Context): Context {
  const list = context.getList();
  return list?.isTransient() ? findOwner(list.oContext as Context) : context;
}
