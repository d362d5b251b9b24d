import metrics from '../../layout/metrics.ts';
import axis from './axis.ts';
import legend from './legend.ts';
import timeAxis from './timeAxis.ts';
import xyPlotArea from './xyPlotArea.ts';

const { isFixedDataPointSize, ...area } = xyPlotArea.plotArea;

/** The defaults of scatter and bubble charts: `markers`, one pair of axes, and maybe `bubbles`. */
const scatterPlot = {
  markers: {
    plotArea: {
      ...area,
      markerSize: metrics.SCATTER.MARKER_SIZE.default,
      shapePalette: null,
      colorDepth: 'all',
      shapeDepth: 'all',
      dataPoint: { opacity: 0.8 },
    },
    // what colours and shapes tell often belongs together, such as regions and their countries
    legend: { marker: { shape: 'circle' }, ignoreNoValue: true },
  },

  twoValues: {
    valueAxis: axis.value,
    valueAxis2: axis.value,
    plotArea: { secondaryScale: area.primaryScale },
  },

  overTime: { timeAxis, valueAxis: axis.value },

  /** Where the values of the lower axis are times: a list of { value, text } in place of its ticks. */
  fixedTicks: { valueAxis: { axisTick: { fixedTicks: null } } },

  bubbles: {
    plotArea: { adjustScale: true, showNegativeValues: true, dataPoint: { opacity: 0.7 } },
    sizeLegend: { ...legend.base, formatString: null, unitFormatType: null, inGeo: false },
  },
};

export default scatterPlot;
