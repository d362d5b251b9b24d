/*
 * Exports the alias that aliasMicroChart creates for BulletMicroChart.
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const BulletChart = aliasMicroChart('BulletChart', 'BulletMicroChart');

export default BulletChart;
