/*
 * Composes the defaults of radar charts from those of axes, lines and XY plots. Values use the
 * ordinary value axis, while the polar axis is declared inside `plotArea` and borrows the category
 * title, hidden.
 */
import axis from './axis.ts';
import dataLabel from './dataLabel.ts';
import labelShadows from './labelShadows.ts';
import linePlot from './linePlot.ts';
import textStyle from './textStyle.ts';
import xyPlotArea from './xyPlotArea.ts';

/**
 * Only these two groups are taken, so other XY plot defaults do not reach radar charts from here.
 */
const { background, primaryScale } = xyPlotArea.plotArea;

/** The defaults of radar charts. The polar axis is that of the categories. */
const radarPlot = {
  valueAxis: axis.value,
  interaction: {
    selected: { area: { color: null, opacity: 0.4 } },
    deselected: { area: { color: null, opacity: 0.05 } },
  },
  plotArea: {
    background,
    primaryScale,
    dataLabel: dataLabel.xy,
    marker: linePlot.plotArea.marker,
    line: { visible: true, width: 2 },
    area: { visible: true, opacity: 0.15 },
    polarAxis: {
      ...labelShadows,
      visible: true,
      color: '#d5dae0',
      axisLine: { visible: true, size: 1 },
      label: { visible: true, style: textStyle('12px') },
      title: { ...axis.category.title, visible: false },
    },
  },
};

export default radarPlot;
