/** The parts of a chart on which a custom interaction can listen, as the classes of their elements. */
const CustomInteractionTargets = Object.freeze({
  CHART_ROOT: 'v-m-root',
  AXIS_LABEL_ITEM: 'v-axis-item',
  DATALABEL: 'v-datalabel',
  DATAPOINT: 'v-datapoint',
  LEGEND_ITEM: 'v-legend-item',
  LINES: 'v-lines',
  AXIS_BODY: 'v-m-axisBody',
  AXIS_TITLE: 'v-m-axisTitle',
  CATEGORY_AXIS: 'v-m-categoryAxis',
  LEGEND: 'v-m-legend',
  SIZE_LEGEND: 'v-m-sizeLegend',
  CHART_TITLE: 'v-m-title',
  VALUE_AXIS: 'v-m-valueAxis',
  VALUE_AXIS2: 'v-m-valueAxis2',
  TIME_AXIS: 'v-m-timeAxis',
  REFERENCE_LINE: 'v-referenceline',
  PLOT: 'v-m-plot',
});

export default CustomInteractionTargets;
