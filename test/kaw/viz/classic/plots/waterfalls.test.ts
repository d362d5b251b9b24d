/*
 * Draws stacked waterfalls from one small crosstable and checks where their segments begin and
 * end, how thick the bars are and which labels the axis gets. The drawn marks carry their spans as
 * data, and a helper groups these by column for comparison with spans worked out by hand. The last
 * test builds a complete chart instead of a bare plot.
 */
import { describe, expect, it } from 'vitest';
import StackedWaterfall from '../../../../../src/kaw/viz/classic/modules/manifests/xy/StackedWaterfall.ts';
import DataGraphics from '../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { createClassicChart } from '../../../../support/classicCharts.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot, marksOf } from '../../../../support/classicPlots.ts';

const SIZE = { width: 300, height: 100 };
const dataset = crosstable(
  [{ quarter: ['Q1', 'Q1', 'Q2'], month: ['Jan', 'Feb', 'Apr'] }, { land: ['DE', 'FR'] }],
  [
    {
      sales: [
        [5, -4, 2],
        [1, null, -1],
      ],
    },
  ],
);
const withTotals = { isShowTotal: true, subtotal: { visible: true } };

/** Where each segment begins and ends, by column. */
function spansIn(root: ReturnType<typeof drawPlot>['root']) {
  const spans = root
    .selectAll('.v-datapoint')
    .nodes()
    .map((node) => DataGraphics.getContext<{ before: number; after: number }>(node)!)
    .map(({ before, after }) => [before, after]);
  // Marks come column by column with one for each land, so the grouping holds for datasets of
  // exactly two rows.
  return Array.from({ length: spans.length / 2 }, (_, column) =>
    spans.slice(2 * column, 2 * column + 2),
  );
}

describe('a waterfall', () => {
  // A column starts at the net end of the one before. January ends at 5 + 1 = 6, February falls by
  // 4 to 2, and its null leaves an empty segment there. In April both segments start at 2, the
  // gain going up to 4 and the loss down to 1.
  const changes = [
    [
      [0, 5],
      [5, 6],
    ],
    [
      [6, 2],
      [2, 2],
    ],
    [
      [2, 4],
      [2, 1],
    ],
  ];

  it('leads from each column to the next, and sums up when it is asked to', () => {
    const { plot, root } = drawPlot(StackedWaterfall, { dataset });

    expect(spansIn(root)).toEqual(changes);
    // Switching totals on, off and on again on one root must leave no columns of an earlier
    // drawing behind.
    for (const isShown of [true, false, true]) {
      plot.properties({ isShowTotal: isShown, subtotal: { visible: isShown } });
      plot(root);
    }
    const [january, february, april] = changes;
    // The Q1 total stands on zero with 5 - 4 = 1 for DE and 1 for FR on top of it. The last column
    // sums all months: 3 for DE and 1 - 1 = 0 for FR.
    expect(spansIn(root)).toEqual([
      january,
      february,
      [
        [0, 1],
        [1, 2],
      ],
      april,
      april,
      [
        [0, 3],
        [0, 0],
      ],
    ]);
    expect(plot.primaryDataRange()).toEqual({ min: 0, max: 6 });
  });

  // Three bands share 90 pixels, so each has 30. A gap of 12 leaves 18 for the bar and 6 on either
  // side, while 4 and 40 end in the same bar as no gap at all.
  it.each([
    [undefined, 5, 20],
    [12, 6, 18],
    [4, 5, 20],
    [40, 5, 20],
  ])('with a gap of %s has bars in the middle of their bands', (barGap, side, thickness) => {
    const properties = { barGap, isHorizontal: true };
    const { root } = drawPlot(StackedWaterfall, {
      dataset,
      properties,
      size: { width: 300, height: 90 },
    });
    const [[, y, , height]] = marksOf(root);
    expect([y, height]).toEqual([side, thickness]);
  });

  it('has totals that no rule means, and that tell what they sum up', () => {
    const { plot, root } = drawPlot(StackedWaterfall, {
      dataset,
      properties: {
        ...withTotals,
        formatRules: [{ condition: [{ land: 'DE' }], color: '#ff0000' }],
      },
      size: SIZE,
    });
    const marks = root.selectAll('.v-datapoint').nodes();
    const reds = marks.map((mark) => mark.getAttribute('fill') === '#ff0000');

    // Even marks belong to DE. The rule colours its three months, but not the totals in third,
    // fifth and sixth place.
    expect(reds.filter((_, index) => index % 2 === 0)).toEqual([
      true,
      true,
      false,
      true,
      false,
      false,
    ]);
    // The last mark but one is DE in the final total, 5 - 4 + 2 = 3, and its data names no quarter
    // or month.
    expect(plot.getDataOfDataPoint(marks.at(-2))).toMatchObject({
      dimension: [{ key: 'land', value: 'DE' }],
      measure: [{ key: 'sales', value: 3 }],
    });
  });
});

it('a waterfall chart names its totals on the category axis', () => {
  const { svg } = createClassicChart({
    type: 'waterfall',
    dataset,
    options: { plotArea: { ...withTotals, animation: { dataLoading: false } } },
    size: [800, 400],
  });
  const labels = [...svg.querySelectorAll('.v-m-xAxis text')].map((text) => text.textContent);

  expect(
    labels
      .map((label) => label!.trim())
      .filter(Boolean)
      .sort(),
  ).toEqual(['Apr', 'Feb', 'Jan', 'Q1', 'Q1 - Total', 'Q2', 'Q2 - Total', 'Total']);
});
