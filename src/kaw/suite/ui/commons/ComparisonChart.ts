/*
 * Provides ComparisonChart, built by aliasMicroChart from the name ComparisonMicroChart.
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const ComparisonChart = aliasMicroChart('ComparisonChart', 'ComparisonMicroChart');

export default ComparisonChart;
