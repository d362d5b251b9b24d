/*
 * Exports what aliasMicroChart returns for "MicroAreaChartPoint" and "AreaMicroChartPoint".
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const MicroAreaChartPoint = aliasMicroChart('MicroAreaChartPoint', 'AreaMicroChartPoint');

export default MicroAreaChartPoint;
