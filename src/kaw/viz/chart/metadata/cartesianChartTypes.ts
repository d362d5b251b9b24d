import CombinationBindings from './bindings/CombinationBindings.ts';
import XYYBindings from './bindings/XYYBindings.ts';
import XYYCombinationBindings from './bindings/XYYCombinationBindings.ts';
import type { ChartType } from './chartTypes.ts';
import combinationPlot from './properties/combinationPlot.ts';
import linePlot from './properties/linePlot.ts';
import plotArea from './properties/plotArea.ts';
import plotGuides from './properties/plotGuides.ts';
import secondValueAxis from './properties/secondValueAxis.ts';
import type { Defaults } from './properties/types.ts';
import xyChartType from './xyChartType.ts';

/** The chart types over categories that go beyond plain columns and lines, by render type. */

const { columns, percentages } = plotArea;
const { trendLines } = plotGuides;
const bothInPercent = { ...percentages, valueAxis2: percentages.valueAxis };
const automatic = { type: 'linear', properties: { min: 'auto', max: 'auto' } };

function combination(name: string, isHorizontal: boolean): ChartType {
  return {
    ...xyChartType(name, isHorizontal, columns, combinationPlot),
    bindings: CombinationBindings,
  };
}

function dual(name: string, isHorizontal: boolean, ...properties: Defaults[]): ChartType {
  const single = xyChartType(name, isHorizontal, secondValueAxis, ...properties);
  const scales = [...single.scales, { feed: 'valueAxis2', ...automatic }];
  return { ...single, family: 'xyy', view: 'xyy', bindings: XYYBindings, scales };
}

function dualCombination(name: string, isHorizontal: boolean): ChartType {
  return {
    ...dual(name, isHorizontal, columns, combinationPlot),
    bindings: XYYCombinationBindings,
  };
}

// biome-ignore format: one chart type a line
const cartesianChartTypes: Record<string, ChartType> = {
  combination: combination('IDS_COMBINATION_CHART', false),
  horizontal_combination: combination('IDS_HORIZONTAL_COMBINATION_CHART', true),
  stacked_combination: combination('IDS_STACKED_COMBINATION_CHART', false),
  horizontal_stacked_combination: combination('IDS_HORIZONTAL_STACKED_COMBINATION_CHART', true),

  dual_column: dual('IDS_DUAL_COLUMN_CHART', false, columns, trendLines),
  dual_bar: dual('IDS_DUAL_BAR_CHART', true, columns, trendLines),
  dual_line: dual('IDS_DUAL_LINE_CHART', false, linePlot, trendLines),
  dual_horizontal_line: dual('IDS_DUAL_HORIZONTAL_LINE_CHART', true, linePlot, trendLines),
  dual_stacked_column: dual('IDS_DUAL_STACKED_COLUMN_CHART', false, columns),
  dual_stacked_bar: dual('IDS_DUAL_STACKED_BAR_CHART', true, columns),
  '100_dual_stacked_column': dual('IDS_100_DUAL_STACKED_COLUMN_CHART', false, columns, bothInPercent),
  '100_dual_stacked_bar': dual('IDS_100_DUAL_STACKED_BAR_CHART', true, columns, bothInPercent),

  dual_combination: dualCombination('IDS_DUAL_COMBINATION_CHART', false),
  dual_horizontal_combination: dualCombination('IDS_DUAL_HORIZONTAL_COMBINATION_CHART', true),
  dual_stacked_combination: dualCombination('IDS_DUAL_STACKED_COMBINATION_CHART', false),
  dual_horizontal_stacked_combination: dualCombination('IDS_DUAL_HORIZONTAL_STACKED_COMBINATION_CHART', true),
};

export default cartesianChartTypes;
