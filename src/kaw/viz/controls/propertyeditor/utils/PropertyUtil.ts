import type { TriStateCheckBoxState } from '../../../../ui/commons/library.ts';

const PropertyUtil = {
  /** The state of a box for a property, which is null where the selected parts of a chart differ. */
  propertyToToggle(value: unknown): TriStateCheckBoxState {
    if (value === null) {
      return 'Mixed';
    }
    return value === true ? 'Checked' : 'Unchecked';
  },

  /** The property that the state stands for; none while it is mixed. */
  toggleToProperty: (state: TriStateCheckBoxState): boolean | undefined =>
    state === 'Mixed' ? undefined : state === 'Checked',
};

export default PropertyUtil;
