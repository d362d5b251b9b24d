/** Which feeds are taken where, by the family of feeds that a plot accepts. */

export interface ZoneRule {
  /** Of the zone, and of its module unless that has another class. */
  name: string;
  className?: string;
  /** The ids; "data" is for all but the feed that multiplies the chart, "axis" for what an axis shows. */
  feeds: readonly string[] | 'all' | 'data' | 'axis';
  /** The drop area that the module has drawn, all that it has drawn, or the first of these that is there. */
  box: 'bound' | 'own' | 'any';
}

export interface ZoneFamily {
  chart: readonly ZoneRule[];
  legends: readonly ZoneRule[];
  /** Of a chart whose cells share their axes. */
  sharedAxes?: readonly ZoneRule[];
}

const zone = (
  name: string,
  feeds: ZoneRule['feeds'],
  box: ZoneRule['box'] = 'bound',
): ZoneRule => ({ name, feeds, box });

const legend = (...feeds: string[]): ZoneRule[] => [zone('legend', feeds)];

const xyAxes = [
  zone('xAxis', 'axis'),
  zone('xAxis2', ['secondaryValues']),
  zone('yAxis', 'axis'),
  zone('yAxis2', ['secondaryValues']),
];
const scatterAxes = [zone('xAxis', ['primaryValues']), zone('yAxis', ['secondaryValues'])];
const scatterLegends = [
  ...legend('regionColor', 'regionShape'),
  zone('sizeLegend', ['bubbleWidth', 'bubbleHeight']),
];
const rectangles: ZoneFamily = {
  chart: [
    zone('plot', 'all', 'own'),
    zone('xAxis', ['mainLabelAxis']),
    zone('yAxis', ['secondaryLabelAxis']),
  ],
  legends: legend('rectangleColor'),
};
const plotOnly = [zone('plot', 'data', 'any')];

const families: Readonly<Record<string, ZoneFamily>> = {
  xy: {
    chart: [zone('plot', 'data'), ...xyAxes, zone('zAxis', ['regionColor'])],
    legends: legend('regionColor'),
    sharedAxes: xyAxes,
  },
  scatter: {
    chart: [zone('plot', 'data'), ...scatterAxes],
    legends: scatterLegends,
    sharedAxes: scatterAxes,
  },
  scattermatrix: { chart: plotOnly, legends: scatterLegends },
  radar: {
    chart: [
      zone('plot', 'data', 'own'),
      { ...zone('valueaxis', ['radarAxesValues'], 'any'), className: 'v-valueaxis' },
    ],
    legends: scatterLegends,
  },
  bullet: {
    chart: [zone('plot', 'data'), zone('xAxis2', ['primaryValues']), zone('yAxis', ['axisLabels'])],
    legends: [],
  },
  pie: { chart: plotOnly, legends: legend('pieSectorColor') },
  heatMap: rectangles,
  treeMap: rectangles,
  tagCloud: { chart: plotOnly, legends: legend('tagFamily') },
  network: { chart: plotOnly, legends: [] },
  tree: { chart: plotOnly, legends: [] },
  number: { chart: plotOnly, legends: [] },
};

export default families;
