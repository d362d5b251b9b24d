import type {
  PlotPoint,
  Series,
  SeriesGroups,
} from '../../data/handler/splitMeasureValuesGroups.ts';

/** What a plot tells of one of its data points. */
export interface PlotDetail {
  body: { name: string; val: { color?: string; shape?: string; value: unknown }[] }[];
  footer: { label: unknown; value: unknown }[];
  /** In the chart's container. */
  point: { x: number; y: number };
  plotArea: { x: number; y: number; width: number; height: number };
}

/** What plots tell in tooltips of their own. */
const tooltipDataHandler = {
  /** By category the points of all series, those of both value axes together for each member. */
  dataTransform(groups: SeriesGroups): PlotPoint[][] {
    const series = inReadingOrder(groups);
    return (groups.MG1[0] ?? groups.MG2?.[0] ?? []).map((_point, category) =>
      series.map((points) => points[category]),
    );
  },

  /** Whether the measure names stand on the category axis, or else among the colours. */
  locateMeasureNames([categories, colors]: readonly {
    values: readonly { type?: string }[];
  }[]): { hasMNDonCate: boolean; hasMNDonColor: boolean } {
    const [hasMNDonCate, isOnColor] = [categories, colors].map((axis) =>
      Boolean(axis?.values.some(({ type }) => type === 'MND')),
    );
    return { hasMNDonCate, hasMNDonColor: !hasMNDonCate && isOnColor };
  },

  /** With what a plot raises "showTooltip". */
  formatTooltipData: (data: PlotDetail) => ({ name: 'showTooltip', data }),
};

function inReadingOrder(groups: SeriesGroups): Series[] {
  const { MG1, MG2 = [], MG1Number: first, MG2Number: second = 0 } = groups;

  if (!groups.hasMND || !groups.MNDOnColor || !groups.MNDInner) {
    return [...MG1, ...MG2];
  }
  const count = second ? MG2.length / second : MG1.length / first;
  return Array.from({ length: count }, (_, member) => [
    ...MG1.slice(member * first, (member + 1) * first),
    ...MG2.slice(member * second, (member + 1) * second),
  ]).flat();
}

export default tooltipDataHandler;
