/*
 * Exports what aliasMicroChart returns for "MicroAreaChartItem" and "AreaMicroChartItem".
 */
import aliasMicroChart from './tiles/aliasMicroChart.ts';

const MicroAreaChartItem = aliasMicroChart('MicroAreaChartItem', 'AreaMicroChartItem');

export default MicroAreaChartItem;
