import headerCheckBox from '../headerCheckBox.ts';

/** The settings and events of a group. */
const groupMetadata = {
  library: 'kaw.suite.ui.commons',
  properties: {
    ...headerCheckBox.properties,
    /** Nodes name their group by it. */
    key: { type: 'string', group: 'Data' },
    icon: { type: 'string', group: 'Appearance' },
    /** Only the header is shown, and stands for all that is in the group. */
    collapsed: { type: 'boolean', group: 'Behavior', defaultValue: false },
    /** The key of the group around this one. */
    parentGroupKey: { type: 'string', group: 'Data' },
    /** Of its lane or column, in layouts that have these. */
    minWidth: { type: 'float', group: 'Appearance' },
    /** Set by the layout. */
    x: { type: 'float', group: 'Appearance', defaultValue: null },
    y: { type: 'float', group: 'Appearance', defaultValue: null },
  },
  aggregations: headerCheckBox.aggregations,
  events: {
    ...headerCheckBox.events,
    /** The header was pressed. */
    press: {},
    /** Who prevents the default keeps the tooltip from opening. */
    showDetail: { allowPreventDefault: true },
  },
};

export default groupMetadata;
