/** The settings and events of a line. */
const lineMetadata = {
  library: 'kaw.suite.ui.commons',
  properties: {
    /** The keys of the nodes at its ends. */
    from: { type: 'string', group: 'Data' },
    to: { type: 'string', group: 'Data' },
    lineType: {
      type: 'kaw.suite.ui.commons.networkgraph.LineType',
      group: 'Appearance',
      defaultValue: 'Solid',
    },
    arrowPosition: {
      type: 'kaw.suite.ui.commons.networkgraph.ArrowPosition',
      group: 'Appearance',
      defaultValue: 'End',
    },
    arrowOrientation: {
      type: 'kaw.suite.ui.commons.networkgraph.ArrowOrientation',
      group: 'Appearance',
      defaultValue: 'ParentOf',
    },
    /** Ends at the middle of nodes that the application draws, as at that of circles. */
    stretchToCenter: { type: 'boolean', group: 'Appearance', defaultValue: false },
    selected: { type: 'boolean', group: 'Behavior', defaultValue: false },
  },
  aggregations: {
    /** The first is the source, the last the target. Layouts set them. */
    coordinates: {
      type: 'kaw.suite.ui.commons.networkgraph.Coordinate',
      multiple: true,
      singularName: 'coordinate',
    },
    /** Shown where the selected line was pressed. */
    actionButtons: {
      type: 'kaw.suite.ui.commons.networkgraph.ActionButton',
      multiple: true,
      singularName: 'actionButton',
    },
  },
  events: {
    /** Who prevents the default has neither tooltip nor action buttons shown. */
    press: {
      allowPreventDefault: true,
      parameters: {
        /** Popups open by it. */
        opener: 'object',
        /** What was pressed, in the coordinates of the graph. */
        point: 'object',
      },
    },
  },
};

export default lineMetadata;
