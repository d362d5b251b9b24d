import axis from './axis.ts';
import background from './background.ts';
import dataLabel from './dataLabel.ts';
import scrollbar from './scrollbar.ts';

const computed = { defaultValue: null, readonly: true, serializable: false };

/** The defaults of the area around a plot of categories and values; the plot has its own. */
const xyPlotArea = {
  categoryAxis: axis.category,
  valueAxis: axis.value,
  plotArea: {
    background,
    scrollbar,
    dataLabel: dataLabel.xy,
    adjustScale: false,
    isFixedDataPointSize: false,
    window: { start: null, end: null },
    primaryScale: {
      fixedRange: false,
      minValue: null,
      maxValue: null,
      autoMinValue: computed,
      autoMaxValue: computed,
    },
  },
};

export default xyPlotArea;
