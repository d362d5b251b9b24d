/** The settings and events that all text fields have. */
const icons = { type: 'kaw.ui.core.Icon', multiple: true, visibility: 'hidden' } as const;
const controls = { type: 'kaw.ui.core.Control', multiple: true };

const fieldMetadata = {
  library: 'kaw.m',
  interfaces: ['kaw.m.IToolbarInteractiveControl'],
  properties: {
    value: { type: 'string', group: 'Data', defaultValue: '', bindable: true },
    name: { type: 'string', defaultValue: '' },
    placeholder: { type: 'string', defaultValue: '' },
    enabled: { type: 'boolean', defaultValue: true },
    editable: { type: 'boolean', defaultValue: true },
    required: { type: 'boolean', defaultValue: false },
    width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
    textAlign: { type: 'kaw.ui.core.TextAlign', defaultValue: 'Initial' },
    textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
    valueState: { type: 'kaw.ui.core.ValueState', defaultValue: 'None' },
    /** Takes the place of the standard text of the state. */
    valueStateText: { type: 'string', defaultValue: '' },
    showValueStateMessage: { type: 'boolean', defaultValue: true },
  },
  aggregations: {
    /** Takes the place of `valueStateText`, unless its markup is empty. */
    formattedValueStateText: { type: 'kaw.m.FormattedText', multiple: false },
    /** Its copy for screen readers. */
    _invisibleFormattedValueStateText: {
      type: 'kaw.m.FormattedText',
      multiple: false,
      visibility: 'hidden' as const,
    },
    _beginIcon: icons,
    _endIcon: icons,
  },
  associations: {
    ariaLabelledBy: { ...controls, singularName: 'ariaLabelledBy' },
    ariaDescribedBy: { ...controls, singularName: 'ariaDescribedBy' },
  },
  events: {
    /** The user has committed another value. */
    change: {
      parameters: {
        value: { type: 'string' },
        /** Of fields that parse their text. */
        valid: { type: 'boolean' },
        /** Of combo boxes: the value was chosen in the list. */
        itemPressed: { type: 'boolean' },
      },
    },
    /** The user is typing. */
    liveChange: {
      parameters: {
        value: { type: 'string' },
        /** Of inputs and text areas: the same as the value. */
        newValue: { type: 'string' },
        /** Of date and time fields. */
        previousValue: { type: 'string' },
      },
    },
  },
};

export default fieldMetadata;
