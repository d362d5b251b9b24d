/*
 * Exports what aliasMicroChart returns for "MicroAreaChartLabel" and "AreaMicroChartLabel".
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const MicroAreaChartLabel = aliasMicroChart('MicroAreaChartLabel', 'AreaMicroChartLabel');

export default MicroAreaChartLabel;
