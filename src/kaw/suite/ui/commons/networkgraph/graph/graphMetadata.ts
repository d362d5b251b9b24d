/** The settings and events of a graph. */
const graphMetadata = {
  library: 'kaw.suite.ui.commons',
  properties: {
    height: { type: 'kaw.ui.core.CSSSize', group: 'Dimension', defaultValue: '100%' },
    width: { type: 'kaw.ui.core.CSSSize', group: 'Dimension', defaultValue: '100%' },
    /** There is nothing to show, and the toolbar can be used all the same. */
    noData: { type: 'boolean', group: 'Behavior', defaultValue: false },
    backgroundImage: { type: 'kaw.ui.core.URI', group: 'Appearance' },
    enableZoom: { type: 'boolean', group: 'Behavior', defaultValue: true },
    /** The wheel zooms alone; otherwise only together with the Ctrl key. */
    enableWheelZoom: { type: 'boolean', group: 'Behavior', defaultValue: true },
    /** Which way the lines lead, as far as the layout knows ways. */
    orientation: {
      type: 'kaw.suite.ui.commons.networkgraph.Orientation',
      group: 'Behavior',
      defaultValue: 'LeftRight',
    },
    renderType: {
      type: 'kaw.suite.ui.commons.networkgraph.RenderType',
      group: 'Behavior',
      defaultValue: 'Svg',
    },
    /** Milliseconds from one step of the wheel to the next; a touch pad sends many. */
    _smoothWheelZoom: { type: 'int', defaultValue: 100, visibility: 'hidden' as const },
  },
  aggregations: {
    nodes: {
      type: 'kaw.suite.ui.commons.networkgraph.Node',
      multiple: true,
      singularName: 'node',
      bindable: true,
    },
    lines: {
      type: 'kaw.suite.ui.commons.networkgraph.Line',
      multiple: true,
      singularName: 'line',
      bindable: true,
    },
    groups: {
      type: 'kaw.suite.ui.commons.networkgraph.Group',
      multiple: true,
      singularName: 'group',
      bindable: true,
    },
    /** What elements name as their status, beside those that every graph knows. */
    statuses: {
      type: 'kaw.suite.ui.commons.networkgraph.Status',
      multiple: true,
      singularName: 'status',
      bindable: true,
    },
    /** By default, the graph is laid out in layers. */
    layoutAlgorithm: {
      type: 'kaw.suite.ui.commons.networkgraph.layout.LayoutAlgorithm',
      multiple: false,
    },
    _toolbar: { type: 'kaw.m.OverflowToolbar', multiple: false, visibility: 'hidden' as const },
  },
  events: {
    /** The graph is drawn, or there is nothing to draw. */
    graphReady: {},
    /** `type` is one of `Graph.FAILURE_TYPE`. */
    failure: { parameters: { type: 'string', message: 'string' } },
    /** The nodes and lines that were selected or deselected. */
    selectionChange: { parameters: { items: 'object[]' } },
    zoomChanged: {},
    beforeLayouting: {},
    /** Who prevents the default does the search. */
    search: { allowPreventDefault: true, parameters: { term: 'string', key: 'string' } },
    /** Who prevents the default sets suggestions with `setSearchSuggestionItems`. */
    searchSuggest: { allowPreventDefault: true, parameters: { term: 'string' } },
  },
};

export default graphMetadata;
