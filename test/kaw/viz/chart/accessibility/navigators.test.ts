/*
 * Tests the navigators that the factory creates, on plain data and without a drawn chart.
 * `seriesOf` turns short lists of values into series whose ids tell series and category,
 * `navigatorOf` creates and initialises a navigator, and `walk` repeats one key and collects the
 * ids until it leads nowhere. The tables compare those ids with the expected path for data points
 * and for legends, and also check where a chart is entered.
 */
import { expect, it } from 'vitest';
import Factory from '../../../../../src/kaw/viz/chart/components/accessibility/ChartComponentNavigatorFactory.ts';
import type {
  Direction,
  NavigableItem,
  NavigatorOptions,
} from '../../../../../src/kaw/viz/chart/components/accessibility/types.ts';
import ModelDataPoint from '../../../../../src/kaw/viz/framework/chartmodel/ModelDataPoint.ts';
import startEngine from '../../../../../src/kaw/viz/startEngine.ts';

/**
 * A number stands for both the value and the size, null for a hole, and an object for fields given
 * one by one.
 */
type Given = number | null | NavigableItem;
type Move = Direction | `${Direction}Series`;

/** The id of a point is ten times its series plus its category, so the first has the id 0. */
function seriesOf(...all: Given[][]) {
  // A hole stays in the list as undefined, so the points after it keep their category: in `[null,
  // null, 2, 3]` as second series, the 2 has the id 12. Ids are unique as long as no series has
  // more than ten points.
  return all.map((items, series) =>
    items.map((given, index) =>
      given === null
        ? undefined
        : {
            ...(typeof given === 'number' ? { valueAxis: given, size: given } : given),
            dp: new ModelDataPoint({}, [index, series], 10 * series + index),
          },
    ),
  );
}

/**
 * The navigator has to be initialised before it is asked for a move. The assertion fits built-in
 * types only, since others give null.
 */
function navigatorOf(renderType: string, options: NavigatorOptions, id = 'datapointNavigator') {
  startEngine();
  const navigator = Factory.createNavigator({ renderType, ...options }, id)!;
  navigator.init();
  return navigator;
}

/** The ids that one key visits until it leads nowhere. */
function walk(navigator: ReturnType<typeof navigatorOf>, from: number, move: Move): unknown[] {
  // Feeds each answer back as the next start, so a navigator that went round in circles would
  // never end here. Ids go in as text and are turned back into numbers for the next step.
  const next = navigator[move](String(from));
  return next ? [next.id, ...walk(navigator, Number(next.id), move)] : [];
}

const second = (valueAxis2: number) => ({ valueAxis2 });
/**
 * Gives the same position under two pairs of names, so that scatter plots, heatmaps and treemaps
 * can share it.
 */
const at = (x: number, y: number) => ({ x, y, valueAxis: x, valueAxis2: y });
const on = (time: number, valueAxis: number) => ({ valueAxis, timeAxis: [{ parsedValue: time }] });
/**
 * Puts the settings on the array itself, which stays a list of points that also knows its stack.
 */
const grouped = (groups: string[], ...all: Given[][]) =>
  seriesOf(...all).map((items, index) =>
    Object.assign(items, { settings: { group: groups[index] } }),
  );
const combination = {
  series: seriesOf([1], [9], [2], [4]),
  seriesTypes: ['bar', 'line', 'bar', 'line'],
};

// biome-ignore format: a table
it.each<[string, string, NavigatorOptions, from: number, Move, visited: number[]]>([
  ['passes over holes', 'column', { series: seriesOf([1, null, 3]) }, 2, 'left', [0]],
  ['turns the keys with the chart', 'bar', { series: seriesOf([1, 2], [3, 4]) }, 0, 'down', [1]],
  ['reaches a series that shares no category', 'column', { series: seriesOf([1], [null, null, 2, 3]) }, 0, 'upSeries', [12]],
  ['goes down the positives, then the negatives', 'stacked_column', { series: seriesOf([5], [-3], [4], [-2]) }, 0, 'down', [20, 30, 10]],
  ['counts a zero among negatives only', 'stacked_column', { series: seriesOf([0], [-2]) }, 10, 'down', [0]],
  ['counts a zero among positives', 'stacked_column', { series: seriesOf([0], [3]) }, 0, 'down', [10]],
  ['keeps stacks apart', 'stacked_column', { series: grouped(['a', 'b', 'a'], [1], [2], [-3]) }, 0, 'up', [20, 10]],
  ['keeps to the order of series', 'stacked_bar', { series: seriesOf([5], [-3], [4]) }, 0, 'left', [10, 20]],
  ['skips a hidden negative in the stack', '100_stacked_column', { series: seriesOf([40], [-10], [60]) }, 0, 'down', [20]],
  ['skips hidden negatives along the series', '100_stacked_column', { series: seriesOf([1, -1, -1], [1, 1, -2]) }, 0, 'right', [2]],
  ['skips placeholders', 'area', { series: seriesOf([1, { valueAxis: 0, isNullValue: true }, 2]) }, 0, 'right', [2]],
  ['goes up by value', 'line', { series: seriesOf([1], [9], [5]) }, 0, 'up', [20, 10]],
  ['goes up to smaller values on a turned axis', 'line', { series: seriesOf([1], [9], [5]), propertyManager: { get: <T>() => 'topDown' as T } }, 10, 'up', [20, 0]],
  ['goes down from the first axis to the second', 'dual_line', { series: seriesOf([1], [2], [second(70)], [second(80)], [0]) }, 10, 'down', [0, 30, 20]],
  ['goes up from a zero to the first axis', 'dual_line', { series: seriesOf([0], [second(7)], [2]) }, 0, 'up', [20]],
  ['finds the points of one time', 'timeseries_line', { series: seriesOf([on(1, 1), on(2, 1)], [on(2, 5)]), isTimeseries: true }, 1, 'up', [10]],
  ['makes one lap clockwise', 'radar', { series: seriesOf([1, 1, 1, 1]) }, 0, 'right', [3, 2, 1]],
  ['ends a lap at the top', 'radar', { series: seriesOf([1, 1, 1, 1]) }, 2, 'left', [3, 0]],
  ['does not wrap without a first value', 'radar', { series: seriesOf([null, 1, 1, 1]) }, 1, 'left', [2, 3]],
  ['keeps equal values in series order', 'scatter', { series: seriesOf([at(2, 1), at(1, 3)], [at(2, 2)]) }, 1, 'right', [0, 10]],
  ['goes down by the second value', 'bubble', { series: seriesOf([at(2, 1), at(1, 3)], [at(2, 2)]) }, 1, 'down', [10, 0]],
  ['stops above a short row', 'heatmap', { series: seriesOf([at(0, 0), at(1, 0.5), at(2, 0), at(0, 9), at(1, 9)]) }, 2, 'down', []],
  ['keeps its place in the row', 'treemap', { series: seriesOf([at(0, 0), at(1, 0.5), at(2, 0), at(0, 9), at(1, 9)]) }, 4, 'up', [1]],
  ['leaves out a negative slice', 'pie', { series: seriesOf([3], [-1], [2]) }, 0, 'right', [20]],
  ['visits slices that are all negative', 'donut', { series: seriesOf([-1], [-2]) }, 0, 'down', [10]],
  ['goes on from the bars to the lines', 'stacked_combination', combination, 20, 'up', [0, 30, 10]],
  ['passes bars that stand side by side in their order', 'combination', combination, 0, 'up', [20, 30, 10]],
  ['comes back to the first bar', 'horizontal_stacked_combination', combination, 10, 'left', [30, 0, 20]],
  ['knows no other id', 'column', { series: seriesOf([1, 2]) }, 7, 'left', []],
])('%s in %s', (_rule, type, options, from, move, visited) => {
  // The whole path counts, including where it ends. For stacked columns of 5, -3, 4 and -2, going
  // down from 0 leads to the other positive, 20, and then through the negatives from the last
  // series to the first, 30 and 10. A radar with four categories ends after 3, 2, 1 and does not
  // come back to 0.
  expect(walk(navigatorOf(type, options), from, move)).toEqual(visited);
});

// A negative share is hidden in the first row, so the entry is 10, the first category of the
// second series, ahead of id 1 in the second category. The pie likewise passes over its negative
// slice. Between two scatter points of equal height, the one further right is taken.
it.each<[string, Given[][], number]>([
  ['100_stacked_bar', [[-1, 1], [2]], 10],
  ['scatter', [[at(0, 1), at(1, 1)]], 1],
  ['scatter', [[at(0, 1)]], 0],
  ['pie', [[-1], [2]], 10],
])('enters %s of %j at %i', (type, series, id) => {
  expect(navigatorOf(type, { series: seriesOf(...series) }).getFirstStartPoint()?.id).toBe(id);
});

// biome-ignore format: a table
it.each<[number[][], from: number, Move, visited: number[]]>([
  [[[0, 1, 2]], 0, 'down', [1, 2]],
  [[[0], [1], [2]], 2, 'left', [1, 0]],
  [[[0, 1, 2], [3]], 2, 'down', [3]],
  [[[0, 1, 2], [3]], 3, 'up', [0]],
  [[[0, 1, 2], [3]], 1, 'right', [2]],
  [[[0, 1]], 9, 'right', []],
])('moves in the legend %j from %i %s', (rows, from, move, visited) => {
  // In a single row, down goes along the row, and in a single column, left goes up. With rows of
  // unequal length, down from the third cell lands on the only cell below, and up from there leads
  // to the first cell, not back to the third. An id that is not in the legend leads nowhere.
  const cells = rows.map((row) => row.map((id) => ({ id })));
  expect(walk(navigatorOf('pie', { cells }, 'colorLegendNavigator'), from, move)).toEqual(visited);
});

it('has no navigator for a type that is not built in', () => {
  expect(Factory.createNavigator({ renderType: 'mine' }, 'colorLegendNavigator')).toBeNull();
});
