/*
 * Maps the name of a chart module to the function that reads its record from the drawing. Each
 * call wraps the given view in a new Picture and passes it on with the chart's size, so a record
 * shows the state at that call.
 */
import type { Size } from '../../../ui/dom/Geometry.ts';
import type { ModuleRecords } from '../../framework/chartmodel/graphicRecords.ts';
import type { View } from '../../framework/core/seams.ts';
import type ChartView from '../views/ChartView.ts';
import AxisRecords from './AxisRecords.ts';
import describePlot from './describePlot.ts';
import LegendRecords from './LegendRecords.ts';
import moduleRecord from './moduleRecord.ts';
import Picture from './Picture.ts';

const DESCRIBERS: {
  [Name in keyof ModuleRecords]: (picture: Picture, size: Size) => ModuleRecords[Name];
} = {
  chartRoot: (_, size) => Picture.record('chartRoot', { x: 0, y: 0, ...size }),
  background: (picture) =>
    Picture.record('background', picture.boxOf(picture.find('.v-m-background'))),
  title: (picture) =>
    moduleRecord(picture, 'title', {
      bound: '.v-m-title > .v-bound',
      title: '.v-m-title > .v-title',
    }),
  legend: LegendRecords.legend,
  sizeLegend: LegendRecords.sizeLegend,
  categoryAxis: AxisRecords.categoryAxis,
  // Both value axes share one describer, so the name has to be passed along.
  valueAxis: (picture) => AxisRecords.valueAxis(picture, 'valueAxis'),
  valueAxis2: (picture) => AxisRecords.valueAxis(picture, 'valueAxis2'),
  timeAxis: AxisRecords.timeAxis,
  plot: describePlot,
};

/** The record of one module of a chart as it is drawn now. An unknown name gives one without members. */
function describeModule(name: string, view: View | undefined, size: Size): object {
  // Only own keys count, so a name such as "toString" gives an empty record instead of calling an
  // inherited method.
  return Object.hasOwn(DESCRIBERS, name)
    ? DESCRIBERS[name as keyof ModuleRecords](new Picture(view as ChartView | undefined), size)
    : {};
}

export default describeModule;
