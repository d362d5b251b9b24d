/*
 * Exports the alias that aliasMicroChart creates for BulletMicroChartData.
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const BulletChartData = aliasMicroChart('BulletChartData', 'BulletMicroChartData');

export default BulletChartData;
