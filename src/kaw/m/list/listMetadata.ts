/** The settings and events that lists and tables have in common. */
const row = { type: 'kaw.m.ListItemBase' };

const update = {
  parameters: {
    /** The binding's reason, or "Growing". */
    reason: { type: 'string' },
    /** The rows that stand for entries, and the entries in all. */
    actual: { type: 'int' },
    total: { type: 'int' },
  },
};

const listMetadata = {
  library: 'kaw.m',
  properties: {
    mode: { type: 'kaw.m.ListMode', defaultValue: 'None' },
    multiSelectMode: { type: 'kaw.m.MultiSelectMode', defaultValue: 'Default' },
    modeAnimationOn: { type: 'boolean', defaultValue: true },
    /** The selection of bound rows belongs to their entries, and outlives the rows. */
    rememberSelections: { type: 'boolean', defaultValue: true },
    keyboardMode: { type: 'kaw.m.ListKeyboardMode', defaultValue: 'Navigation' },
    swipeDirection: { type: 'kaw.m.SwipeDirection', defaultValue: 'Both' },

    /** Bound entries are shown page by page. */
    growing: { type: 'boolean', defaultValue: false },
    growingThreshold: { type: 'int', defaultValue: 20 },
    /** Of several lists that scroll together, this holds for the one that was rendered last. The others offer "More". */
    growingScrollToLoad: { type: 'boolean', defaultValue: false },
    growingDirection: { type: 'kaw.m.ListGrowingDirection', defaultValue: 'Downwards' },
    growingTriggerText: { type: 'string', defaultValue: '' },
    /** The list shows that it is busy while its binding waits for data. */
    enableBusyIndicator: { type: 'boolean', defaultValue: true },

    headerText: { type: 'string', defaultValue: '' },
    showNoData: { type: 'boolean', defaultValue: true },
    noDataText: { type: 'string', defaultValue: '' },
    showSeparators: { type: 'kaw.m.ListSeparators', defaultValue: 'All' },
    showUnread: { type: 'boolean', defaultValue: false },
    inset: { type: 'boolean', defaultValue: false },
    width: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
    /** What stays in view while the rows scroll. */
    sticky: { type: 'kaw.m.Sticky[]', defaultValue: [] },
  },
  defaultAggregation: 'items',
  aggregations: {
    items: { type: 'kaw.m.ListItemBase', multiple: true, singularName: 'item', bindable: true },
    headerToolbar: { type: 'kaw.m.Toolbar', multiple: false },
    infoToolbar: { type: 'kaw.m.Toolbar', multiple: false },
    /** Takes the place of `noDataText`. */
    noData: { type: 'kaw.ui.core.Control', altTypes: ['string'], multiple: false },
    /** Shown over a row that the user has swiped. */
    swipeContent: { type: 'kaw.ui.core.Control', multiple: false },
    /** A menu with `openAsContextMenu`. */
    contextMenu: { type: 'kaw.ui.core.Element', multiple: false },
  },
  associations: {
    ariaLabelledBy: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'ariaLabelledBy' },
  },
  events: {
    selectionChange: {
      parameters: {
        /** The first of the changed rows, and its new state. */
        listItem: row,
        selected: { type: 'boolean' },
        listItems: { type: 'kaw.m.ListItemBase[]' },
        selectAll: { type: 'boolean' },
      },
    },
    select: { parameters: { listItem: row } },
    itemPress: { parameters: { listItem: row, srcControl: { type: 'kaw.ui.core.Element' } } },
    /** The user wants the row gone; taking it away is up to the listener. */
    delete: { parameters: { listItem: row } },
    swipe: {
      allowPreventDefault: true,
      parameters: {
        listItem: row,
        swipeContent: { type: 'kaw.ui.core.Control' },
        swipeDirection: { type: 'kaw.m.SwipeDirection' },
      },
    },
    beforeOpenContextMenu: {
      allowPreventDefault: true,
      parameters: { listItem: row, column: { type: 'kaw.m.Column' } },
    },
    updateStarted: update,
    /** After the turn of an update, when the rows' own bindings have followed too. */
    updateFinished: update,
  },
};

export default listMetadata;
