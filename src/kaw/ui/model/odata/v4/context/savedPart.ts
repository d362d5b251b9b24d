/** Finds what the server makes of a part that is created together with the entity above it. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import type { Entity } from '../lib/cache/types.ts';

const savedPart = {
  /** Once the part is saved: a control can still have the former row. */
  findAfter({ oSuccessor: successor }: Context): SyncPromise<Context> | undefined {
    if (!successor || 'body' in successor) {
      return undefined;
    }
    return 'row' in successor ? SyncPromise.resolve(successor.row) : successor.findRow();
  },

  /** While both are on their way. If the server refuses them, the part goes on as it is. */
  findMeanwhile(context: Context): SyncPromise<Context> | undefined {
    const entity: Entity = (context.getList()?.isTransient() && context.getValue()) || {};
    const marker = _Helper.getPrivateAnnotation<unknown>(entity, 'transient');
    if (!SyncPromise.isThenable(marker)) {
      return undefined;
    }
    // the part hears of its successor right after
    return SyncPromise.resolve(Promise.resolve(marker)).then(() => {
      // of several lists that show it, one has the context that is told
      const told: Context = _Helper.getPrivateAnnotation(entity, 'context', context);
      return savedPart.findAfter(told) ?? told;
    });
  },
};
export default savedPart;
