const hidden = (type: string) =>
  ({ type: `kaw.suite.ui.commons.${type}`, multiple: true, visibility: 'hidden' }) as const;

/** The settings and events of a process flow. */
const flowMetadata = {
  library: 'kaw.suite.ui.commons',
  properties: {
    /** Until it is set, the width of the flow decides. */
    zoomLevel: {
      type: 'kaw.suite.ui.commons.ProcessFlowZoomLevel',
      group: 'Behavior',
      defaultValue: 'Two',
    },
    /** Whether the flow scrolls to what gets the focus. */
    scrollable: { type: 'boolean', group: 'Misc', defaultValue: true },
    showLabels: { type: 'boolean', group: 'Appearance', defaultValue: false },
    foldedCorners: { type: 'boolean', group: 'Misc', defaultValue: false },
    /** Whether nodes move up into free places. */
    layoutOptimized: { type: 'boolean', group: 'Behavior', defaultValue: false },
  },
  defaultAggregation: 'lanes',
  aggregations: {
    nodes: { type: 'kaw.suite.ui.commons.ProcessFlowNode', multiple: true },
    lanes: { type: 'kaw.suite.ui.commons.ProcessFlowLaneHeader', multiple: true },
    ariaProperties: { type: 'kaw.suite.ui.commons.AriaProperties', multiple: false },
    _connections: hidden('ProcessFlowConnection'),
    _mergedLanes: hidden('ProcessFlowLaneHeader'),
    _symbols: hidden('ProcessFlowLaneHeader'),
  },
  events: {
    /** The node stands in place of the parameters. */
    nodePress: {},
    labelPress: {
      parameters: { selectedLabel: 'object', connections: 'object[]' },
    },
    /** The flow stands in place of the parameters. It has lanes, and no nodes. */
    headerPress: {},
    onError: { parameters: { text: 'string' } },
  },
};

export default flowMetadata;
