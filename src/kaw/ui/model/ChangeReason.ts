/** Why a binding reports a change or a refresh. */
const ChangeReason = {
  Add: 'Add',
  Binding: 'Binding',
  Change: 'Change',
  Collapse: 'Collapse',
  Context: 'Context',
  Expand: 'Expand',
  Filter: 'Filter',
  Refresh: 'Refresh',
  Remove: 'Remove',
  Sort: 'Sort',
} as const;

type ChangeReason = keyof typeof ChangeReason;

export default ChangeReason;
