/** The names that the interaction framework and the behaviours share. */
const Constants = {
  BEHAVIOR: {
    DEFAULT_BEHAVIOR_ID: 'default',
    BUILTIN_BEHAVIOR_ID: 'builtIn',
    NOHOVER_BEHAVIOR_ID: 'noHoverBehavior',
    DEFAULT_CHART_TYPE_KEY: '*',
    ALL_TARGETS: '*',
  },
  SELECTION_MODE: {
    INCLUSIVE: 'INCLUSIVE',
    EXCLUSIVE: 'EXCLUSIVE',
    NONE: 'NONE',
    SINGLE: 'SINGLE',
    MULTIPLE: 'MULTIPLE',
    RANGE: 'RANGE',
  },
  SELECTION_BEHAVIOR: { DATAPOINT: 'DATAPOINT', CATEGORY: 'CATEGORY', SERIES: 'SERIES' },
  /** Within this many pixels an edge of the selected range can be grabbed. */
  RANGE_SELECTION: { OFFSET: 5 },
} as const;

export default Constants;
