/** What happens to a part while it is being created together with the entity above it. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import type { Entity } from '../lib/cache/types.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

const savedPart = {
  /** Settles when the part is a row of its own, or the server has refused both. */
  findMeanwhile(context: Context): SyncPromise<Context> | undefined {
    const entity: Entity = (context.getList()?.isTransient() && context.getValue()) || {};
    const marker = _Helper.getPrivateAnnotation<unknown>(entity, 'transient');
    if (!SyncPromise.isThenable(marker)) {
      return undefined;
    }
    const list = findFirstList(context);
    const { oSyncCreatePromise: creation } = list.oContext as Context;
    return (
      SyncPromise.resolve(Promise.resolve(marker))
        // only then the list goes on with data of its own
        .then((isSaved): unknown => (isSaved ? creation : undefined))
        .then(() => list.oCachePromise)
        // of several lists that show it, one does so with the part
        .then(() => _Helper.getPrivateAnnotation(entity, 'context', context))
    );
  },
};
export default savedPart;

/** Directly below the row whose POST takes all others along. */
function findFirstList(context: Context): ODataListBinding {
  const list = context.getList()!;
  const owner = list.oContext as Context;
  return owner.getList()?.isTransient() ? findFirstList(owner) : list;
}
