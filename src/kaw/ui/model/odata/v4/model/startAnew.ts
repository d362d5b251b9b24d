import type { ODataModel } from '../ODataModel.ts';
import type { ODataParentBinding } from '../ODataParentBinding.ts';

/**
 * When the metadata could not be loaded, no binding knows what to read. Has them loaded again, and all bindings
 * begin as new ones do. Answers false, and does nothing, where there has been no such failure.
 */
function startAnew(model: ODataModel): boolean {
  if (!model.getMetaModel().forgetFailure()) {
    return false;
  }
  const bindings = model.getAllBindings();
  for (const binding of bindings) {
    (binding as Partial<ODataParentBinding>).forgetNeeds?.();
    binding.setResumeChangeReason('Change');
  }
  for (const binding of bindings) {
    if (binding.isRoot() && !binding.isSuspended()) {
      binding.resumeInternal(true);
    }
  }
  return true;
}

export default startAnew;
