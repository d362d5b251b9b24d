/*
 * Calls the plot handlers directly, without drawing a chart. Stack handlers give a segment its
 * base and end, the iterator gives an order of series, and item scale handlers give slots as
 * fractions of a category. Scale handlers turn values into a position and an extent in pixels, and
 * need init with a scale, a count and a length before scale is called.
 */
import { expect, test } from 'vitest';
import DataHandler from '../../../../../../src/kaw/viz/chart/components/plots/DataHandler.ts';
import ItemScaleHandler from '../../../../../../src/kaw/viz/chart/components/plots/ItemScaleHandler.ts';
import ScaleHandler from '../../../../../../src/kaw/viz/chart/components/plots/ScaleHandler.ts';
import SeriesIterator from '../../../../../../src/kaw/viz/chart/components/plots/SeriesIterator.ts';
import ZoomUtil from '../../../../../../src/kaw/viz/chart/components/util/ZoomUtil.ts';
import ValueScale from '../../../../../../src/kaw/viz/chart/scales/ValueScale.ts';

const near = (numbers: number[]) => numbers.map((number) => expect.closeTo(number));
const spacings = { forBar: true, barSpacing: 1, groupSpacing: 1, innerGroupSpacing: 0.125 };
const request = { index: 0, seriesIndex: 0 };

// Segments read as base/end for the values 3, -2 and 4. Areas run on through the loss, 3 to 1 to
// 5; bars send it down from zero and carry on at 3; shares give it no height.
test.each([
  ['areas', DataHandler.getStackHandler(false), '0/3 3/1 1/5'],
  ['bars', DataHandler.getStackHandler(true), '0/3 0/-2 3/7'],
  ['shares', DataHandler.getPercentageStackHandler(), '0/3 3/3 3/7'],
  ['unstacked series', DataHandler.getHandler(), '0/3 0/-2 0/4'],
])('the segments of %s are the same whenever they are asked for', (_name, stacks, expected) => {
  const segments = () =>
    [3, -2, 4]
      .map((value, series) => `${stacks.getBase(0, value, series)}/${stacks.add(0, value, series)}`)
      .join(' ');

  // Asking twice shows that adding the same series again does not pile it up.
  expect([segments(), segments()]).toEqual([expected, expected]);
});

test.each([
  [undefined, '0>0 1>1 2>2'],
  ['reverse', '2>2 1>1 0>0'],
  ['reverse_with_series', '2>0 1>1 0>2'],
] as const)('series are visited and filed in the order %s', (kind, expected) => {
  const visits: string[] = [];
  for (const walk = SeriesIterator.create(3, kind); walk.hasNext(); ) {
    // The index belongs to the series just returned, so next must come first.
    visits.push(`${walk.next()}>${walk.index()}`);
  }
  expect(visits.join(' ')).toBe(expected);
});

// Two bars, a group gap of 1 and an inner gap of 0.125 make 3.125 parts, so a bar is 0.32 wide.
// Half the group gap is 0.16, and the second bar starts at 0.16 + 0.32 + 0.04 = 0.52.
test.each([
  ['bars', true, spacings, [0.52, 0.84]],
  ['bars of a fixed width', true, { ...spacings, barWidth: 0.16 }, [0.51, 0.67]],
  ['touching bars', true, {}, [0.5, 1]],
  ['one stack', false, {}, [0.25, 0.75]],
  [
    'a stack for each axis',
    false,
    { ...spacings, valueAxis: ['size', 'valueAxis2'] },
    [0.52, 0.84],
  ],
])('the slot of the second of two series among %s', (_name, forBar, options, expected) => {
  const slots = ItemScaleHandler.get(forBar, options);

  slots.init(2);
  expect(slots.get(1, { valueAxis2: 1 })).toEqual(near(expected));
});

test('a clamped value beyond the domain lies on its edge', () => {
  const handler = ScaleHandler.getClampedValueScaleHandler('valueAxis', { isHorizontal: true });

  handler.init(new ValueScale([50, 100], [0, 1], [true, true]), 1, 200);
  expect([20, 120].map((value) => handler.scale(value, request))).toEqual([
    [0, 0],
    [200, 0],
  ]);
});

test('a step of a waterfall reaches from one total to the next', () => {
  const handler = ScaleHandler.getWaterfallScaleHandler('valueAxis');

  handler.init(new ValueScale([0, 10]), 1, 100);
  // Pixels count from the top: total 5 lies at 50 and base 8 at 20, hence an extent of -30.
  expect(handler.scale(-3, { ...request, rawData: { base: 8, total: 5 } })).toEqual(
    near([50, -30]),
  );
});

test('the bars of one time are centred on it within its period, and points sit on it', () => {
  const handler = ScaleHandler.getTimeScaleHandler('timeAxis', {
    ...spacings,
    minTimeLevel: 'second',
  });
  const time = [{ v: 'then', parsedValue: 5000 }];

  handler.init(new ValueScale([0, 10_000]), 2, 1000);
  // One second covers 100 pixels, from 450 to 550 around the time. The first slot starts 16 pixels
  // in, at 466.
  expect(handler.scale(time, request)).toEqual(near([466, 32]));
  expect(handler.scale(time, { ...request, seriesIndex: 1 })).toEqual(near([502, 32]));
  expect(handler.scale(time, { ...request, shape: 'line' })[0]).toBe(500);
});

// A null end is open. A window without length, one beyond the domain or one with an unreadable end
// shows nothing.
test.each([
  [null, 150, true],
  [new Date(50), 150, true],
  [150, 150, false],
  [250, null, false],
  [null, 'no time', false],
])('whether the window from %s to %s shows any of the domain', (start, end, expected) => {
  expect(ZoomUtil.isZoomRangeValid(start, end, [100, 200])).toBe(expected);
});
