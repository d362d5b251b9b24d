import BubblePlot from './BubblePlot.ts';
import ScatterPlot from './ScatterPlot.ts';

const CLASSES = new Map([
  ['scatter', ScatterPlot],
  ['timeseries_scatter', ScatterPlot],
  ['bubble', BubblePlot],
  ['time_bubble', BubblePlot],
  ['timeseries_bubble', BubblePlot],
]);

/** The plot classes of the charts whose two axes both measure, by render type. */
const YYPlotFactory = {
  getPlotClazz(renderType: string): typeof ScatterPlot | undefined {
    return CLASSES.get(renderType);
  },
};

export default YYPlotFactory;
