/** The ids of the charts with an axis of time. */
const timeSeriesTypes = [
  'info/timeseries_line',
  'info/timeseries_column',
  'info/timeseries_scatter',
  'info/timeseries_bubble',
  'info/timeseries_combination',
  'info/dual_timeseries_combination',
  'info/timeseries_stacked_column',
  'info/timeseries_stacked_combination',
  'info/timeseries_100_stacked_column',
  'info/timeseries_bullet',
  'info/timeseries_waterfall',
];

export default timeSeriesTypes;
