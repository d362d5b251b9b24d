import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import type { RequestError } from '../lib/helper/errors.ts';
import type { ODataParentBinding } from '../ODataParentBinding.ts';

const sideEffects = {
  /** Settles with the reads. Each failure is reported; one that was caused by a cancellation is none. */
  finish(
    binding: ODataParentBinding,
    promises: PromiseLike<unknown>[],
    component: string,
  ): SyncPromise<unknown> {
    const reads = promises.map((promise) =>
      SyncPromise.resolve(promise).catch((error: RequestError) => {
        binding.oModel.reportError('Failed to request side effects', component, error);
        if (!error.canceled) {
          throw error;
        }
      }),
    );
    return SyncPromise.all(reads).then(() => binding.refreshDependentListBindingsWithoutCache());
  },

  /** Bindings below that have data of their own read what concerns them; the promises grow by their reads. */
  visit(
    binding: ODataParentBinding,
    groupId: string | undefined,
    paths: string[],
    context: Context | undefined,
    promises: PromiseLike<unknown>[],
    prefix: string,
  ): void {
    const dependents = context
      ? binding.oModel.getDependentBindings(context)
      : binding.getDependentBindings();

    for (const dependent of dependents) {
      const path = dependent.oOperation
        ? prefix
        : _Helper.buildPath(prefix, _Helper.getMetaPath(dependent.getPath()!));
      if (!dependent.oCache) {
        dependent.visitSideEffects(groupId, paths, undefined, promises, path);
        continue;
      }
      const own = _Helper.stripPathPrefix(path, paths);
      if (own.length > 0 && dependent.requestSideEffects) {
        promises.push(dependent.requestSideEffects(groupId, own));
      } else if (
        !dependent.requestSideEffects &&
        paths.some((each) => _Helper.hasPathPrefix(path, each))
      ) {
        // a count changes with what it counts
        promises.push(dependent.refreshInternal('', groupId, true, true));
      }
    }
  },
};
export default sideEffects;
