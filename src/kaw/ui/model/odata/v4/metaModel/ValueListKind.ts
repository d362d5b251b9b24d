import enumOf from '../../../../../base/util/enumOf.ts';

/** How a property's values can be chosen. */
const ValueListKind = enumOf(
  /** From a few, which are all that there are. */
  'Fixed',
  /** From a list that can be searched. */
  'Standard',
  'None',
);

type ValueListKind = keyof typeof ValueListKind;

export default ValueListKind;
