/*
 * Makes this chart by name through the shared alias helper and exports the result.
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const HarveyBallMicroChart = aliasMicroChart('HarveyBallMicroChart', 'HarveyBallMicroChart');

export default HarveyBallMicroChart;
