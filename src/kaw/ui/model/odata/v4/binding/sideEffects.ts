import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import type { ODataParentBinding } from '../ODataParentBinding.ts';

const sideEffects = {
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
      }
    }
  },
};
export default sideEffects;
