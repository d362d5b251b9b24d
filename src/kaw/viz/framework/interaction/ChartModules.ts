import type TimeAxisBody from '../../chart/components/axis/sub/TimeAxisBody.ts';
import type TimeAxis from '../../chart/components/axis/TimeAxis.ts';
import type XYContainer from '../../chart/components/container/XYContainer.ts';
import type ColorLegend from '../../chart/components/legend/ColorLegend.ts';
import type LegendGroup from '../../chart/components/legend/LegendGroup.ts';
import type BasePlot from '../../chart/components/plots/BasePlot.ts';

/** The parts of a built-in chart that handlers ask for, by their paths. */
export interface ChartModules {
  main: XYContainer;
  'main.plot': BasePlot;
  'main.timeAxis': TimeAxis;
  'main.timeAxis.axisBody': TimeAxisBody;
  plot: BasePlot;
  legendGroup: LegendGroup;
  'legendGroup.legend': ColorLegend;
}
