/**
 * What a model has refused is in the control alone. So the lists around that keep each child with its entry from then
 * on, as they do where a template has fields that nothing binds.
 */
import type { ManagedObject } from '../../base/ManagedObject.ts';

function keepWithEntry(control: ManagedObject): void {
  let child = control;
  for (let parent = child.getParent(); parent; parent = child.getParent()) {
    const info = parent.getBindingInfo(child.sParentAggregationName ?? '');
    if (info?.template) {
      info.holdsInput = true;
    }
    child = parent;
  }
}

export default keepWithEntry;
