/*
 * Makes this chart item by name through the shared alias helper and exports the result.
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const HarveyBallMicroChartItem = aliasMicroChart(
  'HarveyBallMicroChartItem',
  'HarveyBallMicroChartItem',
);

export default HarveyBallMicroChartItem;
