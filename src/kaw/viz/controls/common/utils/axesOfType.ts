import chartManifest from './chartManifest.ts';
import InfoChartIds from './InfoChartIds.ts';

type Axes = readonly string[] | undefined;

/** The names of a chart type's axes, under which their properties stand. */
const axesOfType = {
  getValueAxis: (type: string | null | undefined): Axes =>
    axesOf(type, 'valueAxis', ['valueAxis', 'valueAxis2']),

  getCategoryAxis: (type: string | null | undefined): Axes =>
    axesOf(type, 'categoryAxis', ['categoryAxis', 'categoryAxis2']),
};

/** Info charts name their axes by what they show, and classic ones by where they stand. */
function axesOf(
  type: string | null | undefined,
  kind: 'valueAxis' | 'categoryAxis',
  own: Axes,
): Axes {
  const axes = chartManifest(type)?.[kind] ?? undefined;
  return axes && InfoChartIds.isInfoChart(type) ? own!.slice(0, axes.length) : axes;
}

export default axesOfType;
