/** The settings and events of a timeline. */
const timelineMetadata = {
  library: 'kaw.suite.ui.commons',
  designtime: 'kaw/suite/ui/commons/designtime/Timeline',
  properties: {
    axisOrientation: {
      type: 'kaw.suite.ui.commons.TimelineAxisOrientation',
      defaultValue: 'Vertical',
    },
    alignment: { type: 'kaw.suite.ui.commons.TimelineAlignment', defaultValue: 'Right' },
    enableDoubleSided: { type: 'boolean', defaultValue: false },
    enableScroll: { type: 'boolean', defaultValue: true },
    scrollingFadeout: {
      type: 'kaw.suite.ui.commons.TimelineScrollingFadeout',
      defaultValue: 'None',
    },
    height: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
    width: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
    sort: { type: 'boolean', defaultValue: true },
    sortOldestFirst: { type: 'boolean', defaultValue: false },
    /** The path of the date by which bound content is grouped; by default that of `dateTime`. */
    groupBy: { type: 'string' },
    groupByType: { type: 'kaw.suite.ui.commons.TimelineGroupType', defaultValue: 'None' },
    /** The entries shown first and added by the show-more button; with 0, all are shown. */
    growingThreshold: { type: 'int', defaultValue: 5 },
    /** Grows by scrolling, not by the button. */
    lazyLoading: { type: 'boolean', defaultValue: false },
    forceGrowing: { type: 'boolean', defaultValue: false },
    /** Bound content is sorted and filtered by its binding. */
    modelFilter: { type: 'boolean', defaultValue: true },
    filterTitle: { type: 'string' },
    busyIndicator: { type: 'boolean', defaultValue: true },
    showHeaderBar: { type: 'boolean', defaultValue: true },
    showSearch: { type: 'boolean', defaultValue: true },
    showSort: { type: 'boolean', defaultValue: true },
    showItemFilter: { type: 'boolean', defaultValue: true },
    showTimeFilter: { type: 'boolean', defaultValue: true },
    showIcons: { type: 'boolean', defaultValue: true },
    enableSocial: { type: 'boolean', defaultValue: false },
    noDataText: { type: 'string' },
    customMessage: { type: 'string' },
    data: { type: 'any' },
  },
  defaultAggregation: 'content',
  aggregations: {
    content: {
      type: 'kaw.suite.ui.commons.TimelineItem',
      multiple: true,
      singularName: 'content',
      bindable: true,
    },
    /** Opens in place of the filter dialog, by its `openBy` or `open`. */
    customFilter: { type: 'kaw.ui.core.Control', multiple: false },
    filterList: {
      type: 'kaw.suite.ui.commons.TimelineFilterListItem',
      multiple: true,
      singularName: 'filterList',
    },
    suggestionItems: { type: 'kaw.ui.core.Element', multiple: true },
  },
  events: {
    select: {
      parameters: {
        selectedItem: 'kaw.suite.ui.commons.TimelineItem',
        userAction: 'boolean',
      },
    },
    grow: {},
    filterOpen: {},
    customMessageClosed: {},
    /** Who prevents the default reverses the decision on the entry. */
    itemFiltering: {
      allowPreventDefault: true,
      parameters: {
        item: 'kaw.suite.ui.commons.TimelineItem',
        reasons: 'object',
        dataKeys: 'object',
        timeKeys: 'object',
        searchTerm: 'string',
      },
    },
    /** Who prevents the default gives his own filter to `setModelFilter`. */
    filterSelectionChange: {
      allowPreventDefault: true,
      parameters: {
        type: 'kaw.suite.ui.commons.TimelineFilterKind',
        searchTerm: 'string',
        selectedItem: 'any',
        selectedItems: 'object',
        timeKeys: 'object',
        from: 'object',
        to: 'object',
        clear: 'boolean',
      },
    },
  },
};

export default timelineMetadata;
