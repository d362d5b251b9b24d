const whole = { defaultValue: null };

/** What every plot reads. */
const common = {
  plotArea: {
    drawingEffect: 'normal',
    dataPoint: { stroke: { visible: false, color: '#ffffff' } },
    dataPointStyle: whole,
    dataPointStyleMode: 'override',
    seriesStyle: whole,
    defaultOthersStyle: { color: '#999999' },
    markerRenderer: { ...whole, serializable: false },
  },
};

/** Of plots with a value axis. */
const gridlines = {
  plotArea: {
    gridline: {
      visible: true,
      color: '#e5e5e5',
      size: 1,
      type: 'line',
      zeroLine: { highlight: true, color: null, unhighlightAxis: true },
    },
  },
};

/** Sizes are pixels, and spacings multiples of a column's width. */
const columns = {
  plotArea: {
    dataPointSize: { min: 24, max: 96 },
    gap: { innerGroupSpacing: 0.125, groupSpacing: 1, barSpacing: 1 },
  },
};

/** Of the plots whose series can be put into several stacks. */
const flexibleStacks = { plotArea: { series: whole } };

/** Of the plots that show shares of a category. */
const percentages = {
  valueAxis: { label: { formatString: '0%' } },
  tooltip: { bodyMeasureValue: { type: 'percentage' } },
};

/** The defaults of the plots, in the parts from which each chart type takes its own. */
const plotArea = { common, gridlines, columns, flexibleStacks, percentages };

export default plotArea;
