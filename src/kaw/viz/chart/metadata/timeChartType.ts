import type { FeedTable } from '../../framework/binding/types.ts';
import type { ChartType } from './chartTypes.ts';
import timeAxis from './properties/timeAxis.ts';
import type { Defaults } from './properties/types.ts';
import xyPlotArea from './properties/xyPlotArea.ts';
import xyChartType from './xyChartType.ts';

const { valueAxis, plotArea } = xyPlotArea;

/** The row of a chart type with a time axis and one value axis, which adds these defaults to the common ones. */
function timeChartType(name: string, bindings: FeedTable, ...own: Defaults[]): ChartType {
  const { properties, scales } = xyChartType(name, false, ...own);

  return {
    name,
    family: 'ty',
    view: 'ty',
    bindings,
    isHorizontal: false,
    properties: properties.map((defaults) =>
      defaults === xyPlotArea ? { timeAxis, valueAxis, plotArea } : defaults,
    ),
    scales: [...scales, { feed: 'timeAxis', start: 'auto', end: 'auto' }],
  };
}

export default timeChartType;
