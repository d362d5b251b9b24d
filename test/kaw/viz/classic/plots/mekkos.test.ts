/*
 * Checks mekko plots, in which one measure gives the length of a bar and a second one the
 * thickness of its whole category. The first two groups draw the plot alone and compare scale
 * bounds, rectangles and labels with shares worked out from small tables. The last two tests build
 * a whole chart and read the texts of its legend and axes, to see where the second measure shows
 * up.
 */
import { describe, expect, it } from 'vitest';
import Mekko from '../../../../../src/kaw/viz/classic/modules/manifests/xy/Mekko.ts';
import { createClassicChart } from '../../../../support/classicCharts.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot, labelPlot, labelsOf, marksOf } from '../../../../support/classicPlots.ts';

const [BLUE, GREEN] = ['#748cb2', '#9cc677'];
const SIZE = { width: 400, height: 200 };
/**
 * Both tables have a row for each land and a column for each month, and need the same shape. The
 * second one becomes the measure of the widths.
 */
const chartOf = (lengths: (number | null)[][], widths: (number | null)[][]) =>
  crosstable(
    [{ month: [...lengths[0].keys()] }, { land: [...lengths.keys()] }],
    [{ sales: lengths }, { cost: widths }],
  );

describe('the categories of a mekko plot', () => {
  // Each category gets the share of its absolute total: 30, -10 and 60 add up to 100, which gives
  // 60, 20 and 120 of the 200 pixels. A missing total takes no room, and totals that are all zero
  // share the plot evenly.
  it.each([
    [
      [30, -10, 60],
      [0, 60, 80, 200],
    ],
    [
      [50, null, 50],
      [0, 100, 100, 200],
    ],
    [
      [0, 0],
      [0, 100, 200],
    ],
    [[7], [0, 200]],
  ])('whose totals are %j have their shares of the plot', (totals, bounds) => {
    const dataset = chartOf([totals.map(() => 1)], [totals]);
    const { plot } = drawPlot(Mekko, { dataset, size: SIZE });

    expect(plot.categoryScale().range()).toEqual(bounds);
  });
});

describe('the stacks of a mekko plot', () => {
  // The widths add up to 1 and 3 for the two months, so they take a quarter and three quarters of
  // the plot.
  const dataset = chartOf(
    [
      [3, 1],
      [-1, null],
    ],
    [
      [1, 2],
      [0, 1],
    ],
  );

  it('begin with the first series, and are as thick as their category', () => {
    const lying = drawPlot(Mekko, { dataset, size: SIZE });
    const standing = drawPlot(Mekko, {
      dataset,
      properties: { orientation: 'vertical' },
      size: SIZE,
    });

    expect(lying.plot.primaryDataRange()).toEqual({ min: -1, max: 3 });
    // The lengths reach from -1 to 3 over 400 pixels, so zero lies at x 100 and a unit is 100
    // wide. The categories are 50 and 150 high, less one pixel that parts them. A missing length
    // keeps a mark without width at the zero line.
    expect(marksOf(lying.root)).toEqual([
      [100, 0, 300, 49, BLUE],
      [0, 0, 100, 49, GREEN],
      [100, 50, 100, 149, BLUE],
      [200, 50, 0, 149, GREEN],
    ]);
    expect(marksOf(standing.root).slice(0, 2)).toEqual([
      [0, 0, 99, 150, BLUE],
      [0, 150, 99, 50, GREEN],
    ]);
  });

  it('show shares of their whole, and know their values', () => {
    const lengths = [
      [3, -2, 5],
      [1, null, -4],
    ];
    const { plot, root } = drawPlot(Mekko, {
      dataset: chartOf(lengths, [
        [1, 2, 1],
        [0, 1, 1],
      ]),
      properties: { mode: 'percentage' },
      size: SIZE,
    });
    labelPlot(plot, { isMekko: true });
    const [, south] = root.selectAll('.v-datapoint').nodes();

    expect(labelsOf(root).map(([text]) => text)).toEqual(['75.0%', '25.0%', '100.0%', '100.0%']);
    // The first month holds 3 and 1, so this mark has the share 0.25, followed by its width of 0.
    expect(plot.getDataOfDataPoint(south).measure.map((entry: any) => entry.value)).toEqual([
      0.25, 0,
    ]);
    // The condition is met by the sales of 1 as they stand in the data, although the plot shows
    // shares.
    plot.applyFormatConditions([{ condition: [{ sales: 1 }], color: 'red' }], root, plot.data());
    expect(south.getAttribute('fill')).toBe('#ff0000');
  });
});

it('the measure of the widths has an axis of its own, and no place in the legend', () => {
  const { svg } = createClassicChart({
    type: 'mekko',
    dataset: crosstable(
      [{ month: ['Jan', 'Feb'] }],
      [{ a: [[3, 1]], b: [[1, 1]] }, { c: [[4, 8]] }],
    ),
    options: { plotArea: { animation: { dataLoading: false } } },
  });
  const textsIn = (module: string) =>
    [...svg.querySelectorAll(`.v-m-${module} text`)].map((text) => text.textContent);

  // Only the two measures of the lengths are told apart by colour. The third one, c, is found on
  // the second x axis instead, with 4 and 8.
  expect(textsIn('legend')).toEqual(['a', 'b']);
  expect(textsIn('xAxis')).toEqual(['Jan', 'Feb']);
  expect(textsIn('xAxis2')).toEqual(['4', '8']);
});

it('a width that is too long for its axis keeps its unit', () => {
  const { svg } = createClassicChart({
    type: 'mekko',
    dataset: crosstable(
      [{ land: ['Asia', 'Europe'] }],
      [{ rain: [[3, 1]] }, { harvest: [[517_477.727, 4_836_898.08]] }],
    ),
    size: [600, 300],
  });

  // the whole number is the title of the label
  const labels = [...svg.querySelectorAll('.v-m-xAxis2 text')].map(
    (text) => text.firstChild!.textContent,
  );
  // Three digits are kept, and the unit follows the size of each number: 517,477.727 becomes 517k
  // and 4,836,898.08 becomes 4.84M.
  expect(labels).toEqual(['517k', '4.84M']);
});
