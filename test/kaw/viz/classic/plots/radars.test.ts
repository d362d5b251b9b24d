/*
 * Checks radar plots: the range of their value axis, the places of their markers around the
 * centre, and the way series are told apart by colour and shape. Values are laid out on as many
 * spokes as there are categories, and the plot is asked for its range or the drawn marks are read.
 * The last test reads the data bound to the marks and not their attributes.
 */
import { beforeEach, expect, it } from 'vitest';
import Radar from '../../../../../src/kaw/viz/classic/modules/manifests/Radar.ts';
import type { RadarPoint } from '../../../../../src/kaw/viz/classic/modules/radar/radarPoints.ts';
import DataGraphics from '../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import installTextMeasuring from '../../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot, markersOf } from '../../../../support/classicPlots.ts';

const SIZE = { width: 400, height: 400 };
const spokes = (count: number) => ({ spoke: Array.from({ length: count }, (_, k) => `s${k}`) });
const radarOf = (values: (number | null)[], valueAxis = {}) =>
  drawPlot(Radar, {
    dataset: crosstable([spokes(values.length)], [{ sales: [values] }]),
    size: SIZE,
    properties: { valueAxis },
  });

beforeEach(installTextMeasuring);

// The range starts at zero for positive values, but negative ones keep their own ends. Where both
// ends are equal, zero is brought in to give it a width, and where there are only zeros or no
// values it reaches from 0 to 1.
it.each([
  [[3, 97], 0, 100],
  [[-50, -10], -50, -10],
  [[-50, 0], -50, 0],
  [[0, 0], 0, 1],
  [[-5, -5], -5, 0],
  [[7, 7], 0, 7],
  [[null, null], 0, 1],
])('the values %j of a radar reach from %i to %i', (values, min, max) => {
  expect(radarOf(values).plot.primaryDataRange()).toEqual({ min, max });
});

// Each end is judged by itself first: the text '10' counts as a number, while 'abc' falls back to
// the 100 that comes from the data. Ends in the wrong order are both dropped.
it.each([
  [10, 50, 10, 50],
  ['10', 'abc', 10, 100],
  [50, 10, 0, 100],
])('a range fixed from %j to %j is one from %i to %i', (minValue, maxValue, min, max) => {
  const { plot } = radarOf([3, 97], { scale: { fixedRange: true, minValue, maxValue } });
  expect(plot.primaryDataRange()).toEqual({ min, max });
});

it('categories follow clockwise from the top, and a line passes over one without value', () => {
  const { root } = radarOf([100, 50, null, 0], {
    scale: { fixedRange: true, minValue: 20, maxValue: 80 },
  });
  // The places are measured from the centre, with negative y above it.
  const places = markersOf(root).map(([x, y]) => [x, y]);
  const [[, top]] = places;

  // what lies beyond the range is drawn at its ends
  expect(top).toBeLessThan(-100);
  // The range is 20 to 80, so 100 is drawn at its outer end, 50 halfway out on the right, and 0 in
  // the centre. The third category has no marker.
  expect(places).toEqual([
    [0, top],
    [expect.closeTo(-top / 2, 0), 0],
    [0, 0],
  ]);
  // Three points and a closing Z: the line goes straight from the second category to the fourth.
  expect(root.select('.v-dataline').attr('d')).toMatch(/^M[^L]*L[^L]*L[^L]*Z$/);
});

// The star stands for the measures and the numbers for the dimensions. In the third case sales and
// cost are the spokes themselves, so blue circles hold 1 and 11, the two measures of s0 and team
// a.
it.each([
  [{ radarAxes: ['1'], regionColor: ['*'], regionShape: ['2'] }, ['1,2', '3,4', '11,12', '13,14']],
  [{ radarAxes: ['1'], regionColor: ['2'], regionShape: ['*'] }, ['1,2', '11,12', '3,4', '13,14']],
  [{ radarAxes: ['*'], regionColor: ['1'], regionShape: ['2'] }, ['1,11', '3,13', '2,12', '4,14']],
])('with the feeds %j series are told apart by colour, then by shape', (feeds, series) => {
  const sales = [
    [1, 2],
    [3, 4],
  ];
  // A cost is its sales plus 10, so each value tells which measure, team and spoke it belongs to.
  const cost = sales.map((row) => row.map((value) => value + 10));
  const { root } = drawPlot(Radar, {
    dataset: crosstable([spokes(2), { team: ['a', 'b'] }], [{ sales, cost }]),
    feeding: { ...feeds, radarAxesValues: ['#1'] },
    size: SIZE,
  });
  const points = root
    .selectAll('.v-datapoint')
    .nodes()
    .map((node) => DataGraphics.getContext<RadarPoint>(node)!);
  // The order is blue circle, blue diamond, green circle, green diamond, as in the expected lists.
  const looks = ['#748CB2', '#9CC677'].flatMap((color) =>
    ['circle', 'diamond'].map((shape) => ({ color, shape })),
  );

  expect(
    looks.map((look) =>
      points
        .filter(({ color, shape }) => color === look.color && shape === look.shape)
        .map(({ val }) => val)
        .join(),
    ),
  ).toEqual(series);
});
