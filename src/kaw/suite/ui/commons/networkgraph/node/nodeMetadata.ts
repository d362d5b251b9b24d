import headerCheckBox from '../headerCheckBox.ts';

/** The settings and events of a node. */
const nodeMetadata = {
  library: 'kaw.suite.ui.commons',
  properties: {
    ...headerCheckBox.properties,
    /** Lines name their ends by it. */
    key: { type: 'string', group: 'Data' },
    /** Stands for a missing title where a text is needed. */
    altText: { type: 'string', group: 'Appearance' },
    icon: { type: 'string', group: 'Appearance' },
    /** Pixels; by default that of the style sheet. */
    iconSize: { type: 'int', group: 'Appearance' },
    /** On the mark of a node that hides others. */
    statusIcon: { type: 'string', group: 'Appearance' },
    shape: {
      type: 'kaw.suite.ui.commons.networkgraph.NodeShape',
      group: 'Appearance',
      defaultValue: 'Box',
    },
    /** The layout sets these two, unless it is the one that keeps the places given here. */
    x: { type: 'float', group: 'Appearance', defaultValue: null },
    y: { type: 'float', group: 'Appearance', defaultValue: null },
    width: { type: 'float', group: 'Appearance' },
    /** Of a circle, its diameter. */
    height: { type: 'float', group: 'Appearance' },
    /** The width follows the content, up to this one. */
    maxWidth: { type: 'int', group: 'Appearance' },
    /** The lines that the title may take; with 0, all that it needs. */
    titleLineSize: { type: 'int', group: 'Appearance', defaultValue: 1 },
    descriptionLineSize: { type: 'int', group: 'Appearance', defaultValue: 1 },
    selected: { type: 'boolean', group: 'Behavior', defaultValue: false },
    /** Hides what lies below the node. */
    collapsed: { type: 'boolean', group: 'Behavior', defaultValue: false },
    showExpandButton: { type: 'boolean', group: 'Behavior', defaultValue: true },
    showDetailButton: { type: 'boolean', group: 'Behavior', defaultValue: true },
    showActionLinksButton: { type: 'boolean', group: 'Behavior', defaultValue: true },
    /** The size of a drawn shape at whose middle lines shall end. */
    coreNodeSize: { type: 'int', group: 'Appearance', defaultValue: 0 },
    /** The key of the node's group. */
    group: { type: 'string', group: 'Data' },
  },
  aggregations: {
    ...headerCheckBox.aggregations,
    image: { type: 'kaw.suite.ui.commons.networkgraph.NodeImage', multiple: false },
    actionButtons: {
      type: 'kaw.suite.ui.commons.networkgraph.ActionButton',
      multiple: true,
      singularName: 'actionButton',
    },
    /** Shown in a popover of their own. */
    actionLinks: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'actionLink' },
  },
  events: {
    ...headerCheckBox.events,
    /** Who prevents the default has no action buttons shown. */
    press: { allowPreventDefault: true },
  },
};

export default nodeMetadata;
