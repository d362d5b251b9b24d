import type { ManagedObject } from '../../../../ui/base/ManagedObject.ts';
import type { ListBinding } from '../../../../ui/model/ListBinding.ts';

/**
 * Whether a control has all entries of a bound list. A service may fail, or send them in pages, of which one can fail,
 * and a model gives no more than its size limit. What the application has cut on purpose is whole.
 */
function isWhole(control: ManagedObject, name: string): boolean {
  const binding = control.getBinding(name) as ListBinding | undefined;
  if (!binding || binding.isMissing()) {
    return !binding;
  }
  const isCut = control.getBindingInfo(name)?.length !== undefined;
  const { length } = control.getAggregation(name, []) as unknown[];
  return isCut || (binding.isLengthFinal() && binding.getLength() <= length);
}

export default isWhole;
