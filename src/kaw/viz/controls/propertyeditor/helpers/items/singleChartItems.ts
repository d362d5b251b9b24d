/*
 * Builds one flat list of editor items for a chart, afresh on each call: data labels first, then
 * the axes, value axis and polar axis.
 */
import itemsOf from './itemsOf.ts';
import type { PropertyItem } from './PropertyItem.ts';

const MAIN = '.v-m-root .v-m-main';

const singleChartItems = (): PropertyItem[] => [
  ...itemsOf.dataLabels('dataLabel.visible', `${MAIN} .v-m-datalabel .v-datalabel`),
  ...['xAxis', 'xAxis2', 'yAxis', 'yAxis2', 'zAxis'].flatMap((path) => itemsOf.axis(path)),
  ...itemsOf.axis('plotArea.valueAxis', `${MAIN} .v-m-plot`, 'PROPERTY_EDITOR_VALUE_AXIS'),
  ...itemsOf.polarAxis(`${MAIN} .v-m-plot`),
];

export default singleChartItems;
