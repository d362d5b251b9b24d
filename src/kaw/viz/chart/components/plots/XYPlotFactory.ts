import type { PlotClass } from '../plotareas/Plot.ts';

/** By plot, the render types that it draws, over categories and over time. */
const RENDER_TYPES = {
  AreaPlot: ['area', 'horizontal_area'],
  BulletPlot: ['bullet', 'vertical_bullet', 'timeseries_bullet'],
  ColumnPlot: ['column', 'bar', 'dual_column', 'dual_bar', 'timeseries_column'],
  CombinationPlot: [
    ...['combination', 'horizontal_combination', 'timeseries_combination'],
    ...['dual_combination', 'dual_horizontal_combination', 'dual_timeseries_combination'],
  ],
  LinePlot: ['line', 'horizontal_line', 'dual_line', 'dual_horizontal_line'],
  PercentageAreaPlot: ['100_area', '100_horizontal_area'],
  PercentagePlot: [
    ...['100_stacked_column', '100_stacked_bar', 'timeseries_100_stacked_column'],
    ...['100_dual_stacked_column', '100_dual_stacked_bar'],
  ],
  PiePlot: ['pie', 'donut'],
  StackedColumnPlot: [
    ...['stacked_column', 'stacked_bar', 'timeseries_stacked_column'],
    ...['dual_stacked_column', 'dual_stacked_bar'],
  ],
  StackedCombinationPlot: [
    ...['stacked_combination', 'horizontal_stacked_combination', 'timeseries_stacked_combination'],
    ...['dual_stacked_combination', 'dual_horizontal_stacked_combination'],
  ],
  TimeLinePlot: ['timeseries_line'],
  TimeWaterFallPlot: ['timeseries_waterfall'],
} as const;

type PlotName = keyof typeof RENDER_TYPES;

const names = new Map(
  Object.entries(RENDER_TYPES).flatMap(([name, renderTypes]) =>
    renderTypes.map((renderType): [string, PlotName] => [renderType, name as PlotName]),
  ),
);

/** The plot classes by render type. A plot runs with the first chart that it draws. */
const XYPlotFactory = {
  getPlotClazz(renderType: string): PlotClass | undefined {
    const name = names.get(renderType);
    return name && kaw.ui.requireSync(`kaw/viz/chart/components/plots/${name}`);
  },
};

export default XYPlotFactory;
