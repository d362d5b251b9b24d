import legend from './legend.ts';
import linePlot from './linePlot.ts';

const { marker, line, ...lines } = linePlot.plotArea;

/** The defaults of plots with bars and lines. Each list has a shape for each measure of its axis. */
const combinationPlot = {
  ...legend.combination,
  plotArea: {
    ...lines,
    line: { ...line, marker },
    dataShape: { primaryAxis: ['bar', 'line', 'line'], secondaryAxis: ['line', 'line', 'line'] },
  },
};

export default combinationPlot;
