import type { PropertyBindingInfo } from '../bindingRecords.ts';
import type { ManagedObject } from '../ManagedObject.ts';
import accessorsOf from '../metadata/accessorsOf.ts';

/** Sets a property whose parts all carry a fixed value, which takes no model. */
function bindFixedValues(this: ManagedObject, name: string, info: PropertyBindingInfo): void {
  const values = info.parts!.map(({ value, formatter }) => (formatter ? formatter(value) : value));
  const plainValue = values.length > 1 ? values.join(' ') : values[0];
  const value = info.formatter ? info.formatter.apply(this, values) : plainValue;
  accessorsOf(this)[this.getMetadata().getPropertyLikeSetting(name)!._sMutator](value);
}
export default bindFixedValues;
