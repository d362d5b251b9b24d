/*
 * Exports what aliasMicroChart returns for "MicroAreaChart" and "AreaMicroChart".
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const MicroAreaChart = aliasMicroChart('MicroAreaChart', 'AreaMicroChart');

export default MicroAreaChart;
