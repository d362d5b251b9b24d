/*
 * Provides ColumnMicroChart, for which aliasMicroChart gets the same name twice.
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const ColumnMicroChart = aliasMicroChart('ColumnMicroChart', 'ColumnMicroChart');

export default ColumnMicroChart;
