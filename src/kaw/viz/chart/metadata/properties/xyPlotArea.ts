import axis from './axis.ts';
import background from './background.ts';
import scrollbar from './scrollbar.ts';
import textStyle from './textStyle.ts';

const computed = { defaultValue: null, readonly: true, serializable: false };

/** The defaults of the area around a plot of categories and values; the plot has its own. */
const xyPlotArea = {
  categoryAxis: axis.category,
  valueAxis: axis.value,
  plotArea: {
    background,
    scrollbar,
    dataLabel: {
      visible: false,
      showTotal: false,
      formatString: null,
      unitFormatType: null,
      style: textStyle('12px'),
    },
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
