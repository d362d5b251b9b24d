/** What handlers look for in a drawn chart. Of several selectors the first that finds something counts. */
export type Selector = readonly string[];

/**
 * A union of the selector lists themselves, not of the key names: a value of this type is a list
 * such as the one holding '.v-datapoint'.
 */
export type NodeKind = (typeof selectors.NodeType)[keyof typeof selectors.NodeType];

const PLOT = ['.v-m-plot'] as const;
/**
 * The order counts: '.v-plot-bound' is tried first, and a '.v-bound' directly below the plot
 * stands in where there is none.
 */
const PLOT_BOUND = ['.v-plot-bound', '.v-m-plot > .v-bound'] as const;

/**
 * The const assertion keeps each list a literal tuple, which NodeKind is built from, while
 * satisfies checks the shape without widening it. The commas in AXIS_ITEM_BACKGROUND make one
 * selector that matches three sorts of rect together, unlike the two entries of PLOT_BOUND.
 */
const selectors = {
  NodeType: {
    DATA_POINT: ['.v-datapoint'],
    DATA_POINT_GROUP: ['.v-datapoint-group'],
    PLOT_BOUND_SELECTION: PLOT_BOUND,
    PLOT_NODE: PLOT,
    MAIN_NODE: ['.v-m-main'],
    LEGEND_ITEM: ['.v-legend-item'],
    MBC_LEGEND_ITEM: ['.v-mbc-legend-item:not(.v-indicatedRect)'],
    LEGEND_BODY_BOUND_SELECTION: ['.v-legend-body-bound'],
    AXIS_ITEM: ['.v-axis-item'],
    AXIS_ITEM_BACKGROUND: [
      '.v-axis-item > rect, .v-timeaxis-item > rect, .v-timeaxis-item-upperLevel > rect',
    ],
    TIMEAXIS_ITEM: ['.v-timeaxis-item'],
    TIMEAXIS_ITEM_UPPERLEVEL: ['.v-timeaxis-item-upperLevel'],
    TIME_LABEL_GROUP: ['.v-m-timeAxis .v-label-group'],
    CATEGORY_LABEL_GROUP: ['.v-m-categoryAxis .v-label-group'],
    TREE_MAP_ITEM: ['.v-treemapitem'],
    RADAR_NET: ['.v-radar-net'],
    LINE: ['.v-lines > *'],
    BAR_SERIES: ['.v-bar-series'],
    AREA_REF_LINE: ['.v-area-ref-line'],
  },

  BoxType: {
    ROOT_NODE: ['.v-m-root'],
    PLOT_NODE: PLOT,
    PLOT_BOUND_NODE: PLOT_BOUND,
    RANGE_SELECTION: ['.v-m-action-layerrange-content > rect'],
  },

  OffsetType: { PLOT_NODE: PLOT },
} as const satisfies Record<string, Record<string, Selector>>;

export default selectors;
