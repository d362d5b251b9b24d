/*
 * Answers whether an entity has unsaved changes, hands over what was typed, or undoes it. All
 * three start from the context's path and reach into caches: the question and the reset go on to
 * dependent bindings, with or without a cache of their own, while the handover looks at one cache
 * only. The reset collects promises along the way and settles once they have.
 */
import type { Context } from '../Context.ts';
import changeRequests from '../lib/cache/changeRequests.ts';

/** What a user has typed for an entity. */
export interface TypedValue {
  propertyPath: string;
  value: unknown;
  groupId: string;
}

/** What the server does not know yet of an entity and of all that depends on it. */
const pendingChanges = {
  has(context: Context): boolean {
    const { oModel: model, sPath: path } = context;
    // The tests stop at the first hit. A transient row is exempt only if isInactive() gives
    // exactly true; any other value makes it count as pending.
    return (
      (!!context.isTransient() && context.isInactive() !== true) ||
      !!context.oDeletePromise?.isPending() ||
      context.getLiveBinding().hasPendingChangesForPath(path) ||
      model
        .getDependentBindings(context)
        .some((binding) =>
          binding.oCache
            ? binding._hasPendingChanges(false, path)
            : binding.hasPendingChangesInDependents(false, path),
        ) ||
      model.withUnresolvedBindings('hasPendingChangesInCaches', path.slice(1))
    );
  },

  /** Another entity takes the place of this one, which gets no more changes. Answers those of its own properties. */
  take(context: Context): TypedValue[] {
    // The callback below fills this array, so it is complete only once that has run.
    const typed: TypedValue[] = [];
    context.withCache(
      (cache, path) => {
        for (const { update, groupLock } of cache.patches) {
          // The paths must be equal: for "(1)", a change at "(1)/B" is not handed over.
          if (update.entityPath === path) {
            const { propertyPath, value } = update;
            typed.push({ propertyPath, value, groupId: groupLock.getGroupId() });
          }
        }
        // This comes after the loop, so that the values are copied before the changes are dropped.
        changeRequests.drop(cache, path);
      },
      '',
      true,
    );
    return typed;
  },

  reset(context: Context): Promise<void> {
    const { oModel: model, sPath: path } = context;
    const binding = context.getLiveBinding();
    const promises: PromiseLike<unknown>[] = [];
    context.fnWithdrawDeletion?.();
    if (context.oDeletePromise?.isPending()) {
      // The reset only needs the deletion to be over, so its failure must not make the reset fail.
      promises.push(context.oDeletePromise.catch(() => {}));
    }

    // A new row that is still inactive may be reset; an active one has no earlier state to return
    // to.
    const isNewRow = !!context.getList() && context.isTransient() && !context.isInactive();
    const isParameter = binding.getParameterContext?.() === context;
    if (context.isVirtual() || isNewRow || context.isHeader() || isParameter) {
      throw new Error(`Cannot reset: ${context}`);
    }
    binding.checkSuspended();

    binding.resetChangesForPath(path, promises);
    // Only the value 1 goes back to true; other values stay as they are.
    if (context.bInactive === 1) {
      context.bInactive = true;
    }
    for (const dependent of model.getDependentBindings(context)) {
      // A dependent binding with a cache gives one promise for its reset; one without passes the
      // shared list down to its own dependents.
      if (dependent.oCache) {
        promises.push(dependent._resetChanges(path));
      } else {
        dependent.resetChangesInDependents(promises, path);
        dependent.resetInvalidDataState();
      }
    }
    // A single failure rejects the whole, though the other resets have been started by then.
    return Promise.all(promises).then(() => undefined);
  },
};
export default pendingChanges;
