/** What a tab bar declares in the same way as its header, to which it passes the properties on. */
const headerMetadata = {
  properties: {
    tabsOverflowMode: { type: 'kaw.m.TabsOverflowMode', defaultValue: 'End' },
    tabDensityMode: { type: 'kaw.m.IconTabDensityMode', defaultValue: 'Cozy' },
    /** Counts follow the texts, in one line. */
    inline: { type: 'boolean', defaultValue: false },
    enableTabReordering: { type: 'boolean', defaultValue: false },
    /** A tab can be dropped onto those of the levels up to this one; the strip is level 1. */
    maxNestingLevel: { type: 'int', defaultValue: 0 },
    /** `headerLabel` and `headerDescription`, for screen readers. */
    ariaTexts: { type: 'object', defaultValue: null },
  },
  events: {
    /** Also when the user presses the tab that is selected. */
    select: {
      parameters: {
        item: 'kaw.m.IconTabFilter',
        key: 'string',
        previousKey: 'string',
        /** The same as `item` and `key`. */
        selectedItem: 'kaw.m.IconTabFilter',
        selectedKey: 'string',
      },
    },
  },
} as const;

export default headerMetadata;
