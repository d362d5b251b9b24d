import XYBindings from './bindings/XYBindings.ts';
import type { ChartType } from './chartTypes.ts';
import general from './properties/general.ts';
import legend from './properties/legend.ts';
import plotArea from './properties/plotArea.ts';
import plotGuides from './properties/plotGuides.ts';
import type { Defaults } from './properties/types.ts';
import xyPlotArea from './properties/xyPlotArea.ts';

/** The row of a chart type with categories and one value axis, which adds these defaults to the common ones. */
function xyChartType(name: string, isHorizontal: boolean, ...properties: Defaults[]): ChartType {
  return {
    name,
    family: 'xy',
    view: 'xy',
    bindings: XYBindings,
    isHorizontal,
    properties: [
      general,
      legend.color,
      xyPlotArea,
      plotArea.common,
      plotArea.gridlines,
      plotGuides.common,
      ...properties,
    ],
    scales: [
      { feed: 'valueAxis', type: 'linear', properties: { min: 'auto', max: 'auto' } },
      { feed: 'color', type: 'color' },
    ],
  };
}

export default xyChartType;
