import { CompositeBinding } from '../../ui/model/CompositeBinding.ts';
import type { PropertyBinding } from '../../ui/model/PropertyBinding.ts';
import type { ListItemBase } from '../ListItemBase.ts';

/** Those of all values that say whether a row is selected. There are none before its models have come. */
function selectedBindings(row: ListItemBase): PropertyBinding[] {
  const binding = row.getBinding<PropertyBinding>('selected');
  return binding instanceof CompositeBinding ? binding.getBindings() : [binding ?? []].flat();
}

export default selectedBindings;
