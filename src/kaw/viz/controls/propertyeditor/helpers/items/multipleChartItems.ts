/*
 * Lists what can be edited in a chart made of several charts: data labels first, then the outer
 * axes, and after them the axes inside the plot.
 */
import itemsOf from './itemsOf.ts';
import type { PropertyItem } from './PropertyItem.ts';

/**
 * The child combinators keep the outer axes apart from those of the inner charts, which lie
 * deeper.
 */
const ROOT = '.v-m-root>.v-m-main>';
const PLOT = '.v-m-root .v-m-main .v-m-plot';

/** Rows and columns have axes around the charts, which have their own. */
const multipleChartItems = (): PropertyItem[] => [
  ...itemsOf.dataLabels('dataLabel.visible', `${PLOT} .v-m-datalabel .v-datalabel`),
  ...itemsOf.axis('rowAxis', `${ROOT}.v-m-yAxis`, 'PROPERTY_EDITOR_ROW_AXIS'),
  ...itemsOf.axis('columnAxis', `${ROOT}.v-m-xAxis2`, 'PROPERTY_EDITOR_COLUMN_AXIS'),
  ...['xAxis', 'xAxis2', 'yAxis', 'yAxis2'].flatMap((path) =>
    itemsOf.axis(path, `${PLOT} .v-m-${path}`),
  ),
  ...itemsOf.axis('plotArea.valueAxis', `${PLOT} .v-m-plot`, 'PROPERTY_EDITOR_VALUE_AXIS'),
  ...itemsOf.polarAxis(`${PLOT} .v-m-plot`),
];

export default multipleChartItems;
