/*
 * Provides ColumnMicroChartLabel, again with one name for both aliasMicroChart arguments.
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const ColumnMicroChartLabel = aliasMicroChart('ColumnMicroChartLabel', 'ColumnMicroChartLabel');

export default ColumnMicroChartLabel;
