import findPlot from './findPlot.ts';

/** The plot classes of the charts over time, by render type. Most are those that also draw categories. */
const TYPlotFactory = {
  getPlotClazz: findPlot({
    BulletPlot: ['timeseries_bullet'],
    ColumnPlot: ['timeseries_column'],
    CombinationPlot: ['timeseries_combination', 'dual_timeseries_combination'],
    PercentagePlot: ['timeseries_100_stacked_column'],
    StackedColumnPlot: ['timeseries_stacked_column'],
    StackedCombinationPlot: ['timeseries_stacked_combination'],
    TimeLinePlot: ['timeseries_line'],
    TimeWaterFallPlot: ['timeseries_waterfall'],
  }),
};

export default TYPlotFactory;
