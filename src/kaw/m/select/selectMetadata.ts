/** The settings and events of a select. */
const hidden = { multiple: false, visibility: 'hidden' } as const;
const ofItem = { parameters: { selectedItem: { type: 'kaw.ui.core.Item' } } };

const selectMetadata = {
  library: 'kaw.m',
  interfaces: ['kaw.m.IToolbarInteractiveControl'],
  properties: {
    type: { type: 'kaw.m.SelectType', defaultValue: 'Default' },
    /** What the type IconOnly shows. */
    icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
    /** May be set before its item is there. */
    selectedKey: { type: 'string', group: 'Data', defaultValue: '' },
    selectedItemId: { type: 'string', defaultValue: '' },
    /** Where there are items, one is selected. */
    forceSelection: { type: 'boolean', defaultValue: true },
    /** A key that no item has counts as the empty key. */
    resetOnMissingKey: { type: 'boolean', defaultValue: false },
    enabled: { type: 'boolean', defaultValue: true },
    editable: { type: 'boolean', defaultValue: true },
    required: { type: 'boolean', defaultValue: false },
    name: { type: 'string', defaultValue: '' },
    width: { type: 'kaw.ui.core.CSSSize', defaultValue: 'auto' },
    maxWidth: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
    autoAdjustWidth: { type: 'boolean', defaultValue: false },
    textAlign: { type: 'kaw.ui.core.TextAlign', defaultValue: 'Initial' },
    textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
    valueState: { type: 'kaw.ui.core.ValueState', defaultValue: 'None' },
    valueStateText: { type: 'string', defaultValue: '' },
    wrapItemsText: { type: 'boolean', defaultValue: false },
  },
  defaultAggregation: 'items',
  aggregations: {
    items: {
      type: 'kaw.ui.core.Item',
      multiple: true,
      singularName: 'item',
      bindable: true,
      forwarding: { getter: 'getList', aggregation: 'items' },
    },
    picker: { type: 'kaw.ui.core.Control', ...hidden },
    /** Holds the list until there is a picker. */
    _list: { type: 'kaw.m.SelectList', ...hidden },
    _valueIcon: { type: 'kaw.ui.core.Icon', ...hidden },
  },
  associations: {
    selectedItem: { type: 'kaw.ui.core.Item', multiple: false },
    ariaLabelledBy: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'ariaLabelledBy' },
  },
  events: {
    /** The user has committed another item. */
    change: ofItem,
    /** Typed letters are about to move the selection. */
    liveChange: ofItem,
    beforeOpen: {},
  },
};

export default selectMetadata;
