/*
 * Builds the records of combination, dual-axis, area, waterfall and bullet charts, keyed by render
 * type. Each builder starts from the record that xyChartType returns for a name, a direction and
 * some default properties, then replaces the members in which its kind differs, such as the
 * family, view, bindings or scales. The finished table is spread into the map in chartTypes.ts.
 * Only the type ChartType is imported from there, so the two modules have no import cycle at run
 * time.
 */
import BulletBindings from './bindings/BulletBindings.ts';
import CombinationBindings from './bindings/CombinationBindings.ts';
import StackedWaterFallBindings from './bindings/StackedWaterFallBindings.ts';
import WaterFallBindings from './bindings/WaterFallBindings.ts';
import XYYBindings from './bindings/XYYBindings.ts';
import XYYCombinationBindings from './bindings/XYYCombinationBindings.ts';
import type { ChartType } from './chartTypes.ts';
import areaPlot from './properties/areaPlot.ts';
import bulletPlot from './properties/bulletPlot.ts';
import combinationPlot from './properties/combinationPlot.ts';
import linePlot from './properties/linePlot.ts';
import plotArea from './properties/plotArea.ts';
import plotGuides from './properties/plotGuides.ts';
import secondValueAxis from './properties/secondValueAxis.ts';
import type { Defaults } from './properties/types.ts';
import waterfallPlot from './properties/waterfallPlot.ts';
import xyChartType from './xyChartType.ts';

/** The chart types over categories that go beyond plain columns and lines, by render type. */

const { columns, percentages } = plotArea;
const { trendLines } = plotGuides;
/**
 * Both value axes refer to the same label defaults, so each shows the format '0%'. The spread also
 * keeps the percentage setting of the tooltip.
 */
const bothInPercent = { ...percentages, valueAxis2: percentages.valueAxis };
/**
 * Spread next to a feed name to make a whole scale. ScaleLoader.getScale later lifts `properties`,
 * so callers receive { feed: 'valueAxis2', type: 'linear', min: 'auto', max: 'auto' }.
 */
const automatic = { type: 'linear', properties: { min: 'auto', max: 'auto' } };

/**
 * The stacked and unstacked kinds get the same record apart from the name, so code that must tell
 * them apart cannot do it by family, view or bindings.
 */
function combination(name: string, isHorizontal: boolean): ChartType {
  return {
    ...xyChartType(name, isHorizontal, columns, combinationPlot),
    bindings: CombinationBindings,
  };
}

/**
 * Puts secondValueAxis ahead of the caller's records, because later ones win: the '0%' that
 * bothInPercent sets for valueAxis2 therefore holds in the 100% charts.
 */
function dual(name: string, isHorizontal: boolean, ...properties: Defaults[]): ChartType {
  const single = xyChartType(name, isHorizontal, secondValueAxis, ...properties);
  // The second axis is appended to a new list, which leaves the list of `single` unchanged.
  // Position matters, as ScaleLoader.addScales merges scale lists by index.
  const scales = [...single.scales, { feed: 'valueAxis2', ...automatic }];
  return { ...single, family: 'xyy', view: 'xyy', bindings: XYYBindings, scales };
}

/**
 * Keeps the family, view and scales of `dual` and swaps only the bindings. Its colour feed has no
 * `min: 1`, unlike that of XYYBindings.
 */
function dualCombination(name: string, isHorizontal: boolean): ChartType {
  return {
    ...dual(name, isHorizontal, columns, combinationPlot),
    bindings: XYYCombinationBindings,
  };
}

function waterfall(name: string, isHorizontal: boolean): ChartType {
  // `bySign` comes last so that it wins over the common waterfall defaults; stackedWaterfall does
  // without it.
  const row = xyChartType(name, isHorizontal, columns, waterfallPlot.common, waterfallPlot.bySign);
  return { ...row, family: 'waterfall', view: 'waterfall', bindings: WaterFallBindings };
}

function stackedWaterfall(name: string, isHorizontal: boolean): ChartType {
  const row = xyChartType(name, isHorizontal, columns, waterfallPlot.common);
  // Shares the view of the plain waterfall but has a family of its own, and with it another
  // binding chain and feed table.
  return {
    ...row,
    family: 'stackedWaterfall',
    view: 'waterfall',
    bindings: StackedWaterFallBindings,
  };
}

function bullet(name: string, isHorizontal: boolean): ChartType {
  const row = xyChartType(name, isHorizontal, columns, bulletPlot.common, bulletPlot.forecast);
  // These replace the scales from xyChartType instead of extending them, since the values of a
  // bullet arrive under the feed 'actualValues'.
  const scales = [
    { feed: 'actualValues', ...automatic },
    { feed: 'color', type: 'color' },
  ];
  return { ...row, family: 'bullet', view: 'bullet', bindings: BulletBindings, scales };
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

  area: xyChartType('IDS_AREA_CHART', false, areaPlot),
  horizontal_area: xyChartType('IDS_HORIZONTAL_AREA_CHART', true, areaPlot),
  '100_area': xyChartType('IDS_100_AREA_CHART', false, areaPlot, percentages),
  '100_horizontal_area': xyChartType('IDS_100_HORIZONTAL_AREA_CHART', true, areaPlot, percentages),

  waterfall: waterfall('IDS_WATERFALL_CHART', false),
  horizontal_waterfall: waterfall('IDS_HORIZONTAL_WATERFALL_CHART', true),
  stacked_waterfall: stackedWaterfall('IDS_STACKED_WATERFALL_CHART', false),
  horizontal_stacked_waterfall: stackedWaterfall('IDS_HORIZONTAL_STACKED_WATERFALL_CHART', true),

  bullet: bullet('IDS_BULLET_CHART', true),
  vertical_bullet: bullet('IDS_VERTICAL_BULLET_CHART', false),
};

export default cartesianChartTypes;
