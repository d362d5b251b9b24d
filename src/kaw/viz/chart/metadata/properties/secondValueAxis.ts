import axis from './axis.ts';
import xyPlotArea from './xyPlotArea.ts';

const axisLine = { ...axis.value.axisLine, visible: true };

/** What a second value axis adds to the defaults. Each axis has a palette, and the colour of its series. */
const secondValueAxis = {
  valueAxis: { axisLine },
  valueAxis2: { ...axis.value, axisLine, title: { ...axis.value.title, applyAxislineColor: true } },
  plotArea: {
    secondaryScale: xyPlotArea.plotArea.primaryScale,
    primaryValuesColorPalette: null,
    secondaryValuesColorPalette: null,
  },
};

export default secondValueAxis;
