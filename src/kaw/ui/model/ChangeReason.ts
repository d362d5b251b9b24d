import enumOf from '../../base/util/enumOf.ts';

/** Why a binding reports a change or a refresh. */
const ChangeReason = enumOf(
  'Add',
  'Binding',
  'Change',
  'Collapse',
  'Context',
  'Expand',
  'Filter',
  'Refresh',
  'Remove',
  'Sort',
);

type ChangeReason = keyof typeof ChangeReason;

export default ChangeReason;
