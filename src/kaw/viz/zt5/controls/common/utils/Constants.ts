import enumOf from '../../../../../base/util/enumOf.ts';

/** The constants of the chart controls. */
const Constants = {
  ERROR_TYPE: enumOf('NODATA', 'MULTIPLEUNITS', 'INVALIDDATA', 'OTHERS'),
  /** What is thrown for the failures that the control finds itself. */
  ERROR_MESSAGE: {
    NODATA: 'The chart has no data.',
    MULTIPLEUNITS: 'The values of a measure have different units.',
  },
  CSS_PREFIX: 'zt5-viz-controls',
  /** Marks the ids of the templates that the controls make. */
  TEMPLATE_POSTFIX: '__vizframe_theme__',

  /** The chart types that the library has a look for. */
  // biome-ignore format: one family a line
  CORE_CHART_TYPES: [
    'column', 'bar', 'line', 'horizontal_line', 'radar',
    'stacked_column', 'stacked_bar', '100_stacked_column', '100_stacked_bar',
    'area', 'horizontal_area', '100_area', '100_horizontal_area',
    'combination', 'horizontal_combination', 'stacked_combination', 'horizontal_stacked_combination',
    'dual_column', 'dual_bar', 'dual_line', 'dual_horizontal_line',
    'dual_stacked_column', 'dual_stacked_bar', '100_dual_stacked_column', '100_dual_stacked_bar',
    'dual_combination', 'dual_horizontal_combination',
    'dual_stacked_combination', 'dual_horizontal_stacked_combination',
    'scatter', 'bubble', 'time_bubble', 'timeseries_scatter', 'timeseries_bubble',
    'pie', 'donut', 'treemap', 'heatmap',
    'bullet', 'vertical_bullet', 'timeseries_bullet',
    'waterfall', 'horizontal_waterfall', 'stacked_waterfall', 'horizontal_stacked_waterfall',
    'timeseries_line', 'timeseries_column', 'timeseries_waterfall',
    'timeseries_stacked_column', 'timeseries_100_stacked_column',
    'timeseries_combination', 'timeseries_stacked_combination', 'dual_timeseries_combination',
  ].map((name) => `info/${name}`),
} as const;

export default Constants;
