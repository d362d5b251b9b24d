import type { ObjectClass } from '../../../ui/base/classInfo.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { BaseChart } from './BaseChart.ts';

export type ChartPart = keyof typeof PARTS;

interface ChartDeclaration {
  /** The chart type that the class draws. */
  type: string;
  /** The property type of the plot; all other parts have the same type in every chart. */
  plotArea: string;
  /** In the order of their declaration. */
  parts: readonly ChartPart[];
}

/** The parts of charts, with their property types. */
const PARTS = {
  general: 'RootContainer',
  interaction: 'controller.Interaction',
  title: 'Title',
  legendGroup: 'Legend',
  legend: 'legend.Common',
  sizeLegend: 'legend.Common',
  toolTip: 'Tooltip',
  xyContainer: 'XYContainer',
  dataLabel: 'Datalabel',
  xAxis: 'Axis',
  yAxis: 'Axis',
  xAxis2: 'Axis',
  yAxis2: 'Axis',
  background: 'Background',
  dataTransform: 'Datatransform',
  plotArea: '',
};

const pointsEvent = { parameters: { name: 'string', data: 'any' } } as const;

/** Declares a control that draws one chart type of the classic engine. */
function declareChart(
  chartClass: ObjectClass<BaseChart>,
  name: string,
  { type, plotArea, parts }: ChartDeclaration,
): void {
  const toAggregation = (part: ChartPart) => [
    part,
    { type: `kaw.viz.zt5.types.${PARTS[part] || plotArea}`, multiple: false },
  ];
  const metadata = {
    library: 'kaw.viz',
    vizChartType: type,
    aggregations: Object.fromEntries(parts.map(toAggregation)),
    events: {
      selectData: pointsEvent,
      deselectData: pointsEvent,
      showTooltip: { deprecated: true },
      hideTooltip: { deprecated: true },
      initialized: {},
    },
  };
  declareClass(chartClass, `kaw.viz.zt5.${name}`, { metadata });
}

export default declareChart;
