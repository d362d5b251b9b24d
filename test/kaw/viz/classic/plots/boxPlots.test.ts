/*
 * Checks box plots in two steps: first the five numbers and outliers that boxStatistics takes from
 * plain values, then the boxes drawn from a crosstable. The innermost category dimension supplies
 * the members of a box, while the outer ones and the series decide which box a value belongs to.
 * The last test builds a whole chart to see the axis labels.
 */
import { describe, expect, it } from 'vitest';
import HorizontalBoxplot from '../../../../../src/kaw/viz/classic/modules/manifests/xy/HorizontalBoxplot.ts';
import VerticalBoxplot from '../../../../../src/kaw/viz/classic/modules/manifests/xy/VerticalBoxplot.ts';
import boxStatistics from '../../../../../src/kaw/viz/classic/modules/plot/boxStatistics.ts';
import { createClassicChart } from '../../../../support/classicCharts.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot } from '../../../../support/classicPlots.ts';

const [BLUE, GREEN] = ['#748cb2', '#9cc677'];

describe('a box', () => {
  // The five numbers are the upper whisker, upper quartile, median, lower quartile and lower
  // whisker. Each quartile is the median of one half, without the middle value: for 1, 2, 3, 4, 30
  // the halves are 1, 2 and 4, 30, which gives 1.5 and 17. Outliers do not move the quartiles, but
  // the whiskers stop at the last value before them.
  it.each([
    [[3], [3, 3, 3, 3, 3], []],
    [[1, 2], [2, 2, 1.5, 1, 1], []],
    [[5, 1, 3], [5, 5, 3, 1, 1], []],
    [[1, 2, 3, 4, 30], [30, 17, 3, 1.5, 1], []],
    [
      [-90, 1, 2, 3, 4, 5, 6, 90],
      [6, 5.5, 3.5, 1.5, 1],
      [-90, 90],
    ],
    [[null, 7, null], [7, 7, 7, 7, 7], []],
    [[null], [], []],
  ])('over %j shows %j and leaves out %j', (values, shown, outliers) => {
    const box = boxStatistics(values.map((val) => ({ val, ctx: { path: {} } })));

    // Nulls are skipped, and when nothing else is there the box has no values at all.
    expect(Object.values(box.values ?? {}).map(({ val }) => val)).toEqual(shown);
    expect(box.outliers.map(({ val }) => val)).toEqual(outliers);
  });
});

describe('a box plot', () => {
  // Land A comes back after B. Only neighbours form a run, so there are three runs and not two.
  const dataset = crosstable(
    [{ land: ['A', 'A', 'B', 'A'], city: ['a', 'b', 'c', 'd'] }, { team: ['N', 'S'] }],
    [
      {
        sales: [
          [2, 4, 5, 8],
          [6, 6, null, 1],
        ],
      },
    ],
  );
  const boxesIn = (root: ReturnType<typeof drawPlot>['root']) =>
    root
      .selectAll('.v-quartile')
      .nodes()
      .map((box) => [
        ...['x', 'y', 'width', 'height'].map((side) => Number(box.getAttribute(side))),
        box.getAttribute('fill'),
      ]);

  it('has a box for each run of the outer dimension and each series', () => {
    const size = { width: 240, height: 80 };
    const standing = drawPlot(VerticalBoxplot, { dataset, size });
    const lying = drawPlot(HorizontalBoxplot, { dataset, size: { width: 80, height: 240 } });

    expect(standing.plot.primaryDataRange()).toEqual({ min: 1, max: 8 });
    expect(standing.plot.categoryScale().range()).toEqual([0, 80, 160]);
    // One unit is 10 pixels. The first box holds 2 and 4, so it goes from y 40 to 60. Boxes whose
    // quartiles are equal still get a height of 1 to stay visible. B has no value for S, so the
    // place at x 130 stays free.
    expect(boxesIn(standing.root)).toEqual([
      [10, 40, 20, 20, BLUE],
      [50, 20, 20, 1, GREEN],
      [90, 30, 20, 1, BLUE],
      [170, 0, 20, 1, BLUE],
      [210, 70, 20, 1, GREEN],
    ]);
    expect(boxesIn(lying.root)[0]).toEqual([20, 10, 20, 20, BLUE]);
  });

  it('tells of a box what it shows and whose it is, and colours it by a rule on its members', () => {
    // The rule names a city, which is only a member of a box; one matching member is enough to
    // colour the whole box.
    const { plot, root } = drawPlot(VerticalBoxplot, {
      dataset,
      properties: { formatRules: [{ condition: [{ city: 'b', team: 'S' }], color: '#ff0000' }] },
    });
    const boxes = root.selectAll('.v-datapoint').nodes();

    expect(boxesIn(root).map((box) => box[4])).toEqual([BLUE, '#ff0000', BLUE, BLUE, GREEN]);
    // The empty box of B and S has a data point but no quartile, so index 4 here is N in the third
    // run, not the last box.
    expect(plot.getDataOfDataPoint(boxes[4])).toMatchObject({
      dimension: [
        { key: 'land', value: 'A' },
        { key: 'team', value: 'N' },
      ],
      measure: [{ key: 'Maximum sales', value: 8 }, {}, {}, {}, {}],
    });
  });

  it('gives a box its own look back when it is no longer selected', () => {
    const { plot, root } = drawPlot(VerticalBoxplot, { dataset });
    const [box] = root.selectAll('.v-datapoint').nodes();
    const plain = box.outerHTML;

    plot.highlight(box);
    expect(box.querySelector('.v-quartile')!.getAttribute('stroke')).toBe('#51627d');
    plot.clear(true);
    plot.unhighlight(box, false, true);
    // Comparing the whole markup also catches attributes or classes that a selection leaves
    // behind.
    expect(box.outerHTML).toBe(plain);
  });
});

it('a box plot chart labels the outer dimensions', () => {
  const dataset = crosstable(
    [{ land: ['A', 'A', 'B'], city: ['a', 'b', 'c'] }],
    [{ sales: [[1, 2, 3]] }],
  );
  const { svg } = createClassicChart({ type: 'boxplot', dataset });
  // The cities are inside the boxes and get no labels, and the two neighbouring A share one.
  const labels = [...svg.querySelectorAll('.v-m-xAxis text')].map((text) => text.textContent);

  expect(labels).toEqual(['A', 'B']);
});
