/*
 * Provides ComparisonData, built by aliasMicroChart from the name ComparisonMicroChartData.
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const ComparisonData = aliasMicroChart('ComparisonData', 'ComparisonMicroChartData');

export default ComparisonData;
