/*
 * Provides ColumnData, built by aliasMicroChart from the name ColumnMicroChartData.
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const ColumnData = aliasMicroChart('ColumnData', 'ColumnMicroChartData');

export default ColumnData;
