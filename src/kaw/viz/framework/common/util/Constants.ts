/** The names that the parts of a chart share. Pixel sizes are in `chart/layout/metrics`. */
const Constants = {
  POSITION: { LEFT: 'left', RIGHT: 'right', TOP: 'top', BOTTOM: 'bottom' },
  FISCAL: {
    YEAR: 'fiscal_year',
    PERIOD: 'fiscal_period',
    UNITTYPE_PREFIX: 'fiscal',
    UNITTYPE_YEAR: 'fiscalyear',
    UNITTYPE_YEARPERIOD: 'fiscalyearperiod',
  },
  DIRECTION: { HORIZONTAL: 'horizontal', VERTICAL: 'vertical' },
  LABEL_POSITION: { LEFT: 'left', MIDDLE: 'middle', RIGHT: 'right' },

  /** A step is taken whole or not at all; a range may be cut to what is left. */
  SPACING_TYPE: { STEP: 'step', RANGE: 'range' },

  LANGUAGE_DIRECTION: { KEY: 'languageDirection', LTR: 'ltr', RTL: 'rtl' },
  /** The beginnings of the codes of languages that run from right to left. */
  RTL_LANG: ['ar', 'fa', 'he', 'iw', 'ur'],

  PROPERTY_FLAGS: { CUSTOM: 1 },

  FIELD: { INRESULT: 'inResult', UNIT: 'unit' },
  DATA_TYPE: { DATE: 'date' },
  BINDING: { MEASURE_NAMES: 'measureNames', CONTEXT_ID_NAME: '_context_row_number' },
  DIMENSION_VALUE: 'v',
  DIMENSION_VALUE_SUFFIX: '.v',
  DIMENSION_DISPLAYNAME_SUFFIX: '.d',
  /** Stands for the context or id of a data point without data. */
  NULL_VALUE: '__null__',
  /** With the first, and with any value not listed, lines break at empty measures. */
  DATAPOINT_INVALIDITY_SUPPORTED: ['break', 'connect', 'ignore'],

  LEGEND_GROUP: { KEY: 'legendGroup' },
  // biome-ignore format: a list of names
  LEGEND_MARKER_SHAPE: [
    'squareWithRadius', 'square', 'circle', 'diamond', 'cross', 'intersection',
    'triangleUp', 'triangleDown', 'triangleLeft', 'triangleRight',
  ],
  PAGINATION_MODE: { RESET: 'reset', UPDATE: 'update' },
  SCROLLBAR: { ALIAS: 'scrollbar' },
  AXIS: {
    BODY_NAME: 'axisBody',
    TITLE_NAME: 'axisTitle',
    SCROLLBAR_NAME: 'axisScrollbar',
    FIX_LAYOUT_TYPE: 'fixed',
    /** Follows the first character in the shortest form of a label. */
    FIRST_LETTER: '...',
    HIDDEN_TITLE: { COLOR: '#8c8c8c' },
  },
  PLOTAREA: { FIRST_DATAPOINT: 'firstDataPoint', LAST_DATAPOINT: 'lastDataPoint' },
  ZOOM_CONTAINER_CLASS: 'v-zoom-plot',
  GRIDLINE_TYPE: { DASHED: 'dash', DOTTED: 'dotted', INCISED: 'incised' },
  DASH_TYPE_ARRAY: '3,2',
  // biome-ignore format: a list of names
  LINE_MARKER_SHAPE: [
    'circle', 'diamond', 'triangleUp', 'triangleDown', 'triangleLeft', 'triangleRight',
    'cross', 'intersection', 'square', 'squareWithRadius',
  ],
  /** The palette of the shape feed. */
  // biome-ignore format: a list of names
  SHAPE: [
    'circle', 'square', 'diamond', 'triangleUp', 'triangleDown',
    'triangleLeft', 'triangleRight', 'cross', 'intersection',
  ],
  LINE_TYPE: { SOLID: 'line', DASHED: 'dash', DOTTED: 'dotted', DOT: 'dot' },
  LINE_DASH_TYPE_ARRAY: '5,3',

  /** The status that holds the key under which contexts have the total at the end of their period. */
  RECAP: { RECAP_KEY: 'recapKey' },

  COLOR: {
    /** Of ranges of a measure, from the lowest. */
    QUANTIZE: {
      PALETTE: ['#84caec', '#5cbae5', '#27a3dd', '#1b7eac', '#156489'],
      NULL_COLOR: '#bac1c4',
      SEGMENTS: 5,
    },
    /** Middle tones, which read on a light and on a dark ground. */
    BULLET: {
      ActualColor: ['#3b7dc4', '#d9730d', '#8460d6', '#149ca0', '#d1427f', '#a88a1c'],
      AdditionalColor: ['#8dbbe8', '#f0b273', '#bba6ee', '#7ccfd1', '#eb9abb', '#d9c374'],
      ForecastColor: ['#a3adb6'],
    },
    /** The palette of a chart for which neither template nor user name one. */
    // biome-ignore format: a palette
    KAWColorSingleAxis: [
      '#2f7ed8', '#d9730d', '#3a9c5a', '#d1427f', '#8460d6', '#149ca0',
      '#a88a1c', '#cf4a3c', '#5a6fd0', '#7d9a2d', '#b357bd', '#6f8294',
    ],
  },

  CSS: {
    CLASS: {
      AXIS: {
        CONTAINER: 'v-axis',
        LINE_GROUP: 'v-axis-line-group',
        TICK_GROUP: 'v-tick-group',
        LABEL_GROUP: 'v-label-group',
        PERIMETER: 'v-axis-perimeter',
        LINE: 'v-axisline',
        TICK: 'v-tick',
        LONGTICK: 'v-long-tick',
        VBCLINE: 'v-vbc-line',
        LABEL: 'v-label',
        MORPHABLE_LABEL: 'v-morphable-label',
        LABEL_BACKWORD: 'viz-axis-label',
        ITEM: 'v-axis-item',
        TIME_ITEM: 'v-timeaxis-item',
        TIME_ITEM_UPPERLEVEL: 'v-timeaxis-item-upperLevel',
        TITLE: 'v-title viz-axis-title',
      },
      AREA: 'v-area',
      AREA_PATH: 'v-area-path',
      AREA_GROUP: 'v-area-group',
      AREA_SELECTED: 'v-area-selected',
      AREA_POINT: 'v-area-points',
      AREA_POINT_GROUP: 'v-area-point-group',
      AREA_GROUP_SELECTED: 'v-area-group-selected',
      AREA_REF_LINE: 'v-area-ref-line',
      AREA_REF_LINE_GROUP: 'v-area-ref-line-group',
      BULLET: {
        actualValues: 'v-primary',
        additionalValues: 'v-additional',
        forecastValues: 'v-forecast',
        targetValues: 'v-target',
      },
      TREE_MAP: {
        ITEM: 'v-treemapitem',
        LABEL_AREA: 'v-labelarea',
        NON_LEAF_DIMENSION_LABEL: 'v-nonLeafDimensionLabel',
        FRAME: 'v-element',
      },
      FOCUS_SHADOW: 'v-focusshadow',
      LINK_LINE_GROUP: 'v-link-line-group',
      CLIPPATH: 'v-clippath',
      LEGENDITEM: 'v-legend-item',
      MBCLEGENDITEM: 'v-mbc-legend-item',
      /** Follows the class of a legend's item directly. */
      SELECTED: '-selected',
      HOVER_SHADOW: 'v-hovershadow',
      DATALABEL: 'v-datalabel',
      DATALABEL_GROUP: 'v-datalabel-group',
      DATALABEL_TOTAL: 'v-datalabel-total',
      DATAPOINT: 'v-datapoint',
      DATAPOINT_GROUP: 'v-datapoint-group',
      DATAPOINTDEFAULT: 'v-datapoint-default',
      DATAPOINTSELECTED: 'v-datapoint-selected',
      DATAPOINTHOVER: 'v-datapoint-hover',
      DATAPOINTHIGHLIGHT: 'v-datapoint-highlight',
      /** Shows the hover of a point that has no extent. */
      DATAPOINTS_MODULE: 'v-m-datapoints',
      MORPHABLEDATAPOINT: 'v-morphable-datapoint',
      DATAPOINTS_PLOT: 'v-datapoints-plot',
      BAR_SERIES: 'v-bar-series',
      LIGHT_LINE: 'v-lightLine',
      LINES_GROUP: 'v-lines',
      GRIDLINE: 'v-gridline-mainline',
      GRIDLINE_GROUP: 'v-gridline-group',
      GRIDLINE_INCISED: 'v-gridline-incisedline',
      ZERO_LINE_GROUP: 'v-zeroline-group',
      NEGATIVE: 'negative-datapoint',
      STACK: 'v-stack',
      RADAR_NET: 'v-radar-net',
      RADAR_NET_SELECTED: 'v-radar-net-selected',
      RADAR_BRANCH_GROUP: 'v-radar-branch-group',
      RADAR_BRANCH_AXIS_GROUP: 'v-radar-branch-axis-group',
      RADAR_BRANCH_AXIS: 'v-radar-branch-axis',
    },
  },
} as const;

export default Constants;
