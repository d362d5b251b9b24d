/*
 * Gets its class from aliasMicroChart, with one name for both arguments.
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const DeltaMicroChart = aliasMicroChart('DeltaMicroChart', 'DeltaMicroChart');

export default DeltaMicroChart;
