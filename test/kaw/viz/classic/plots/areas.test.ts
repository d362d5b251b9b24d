/*
 * Draws area plots from small tables and compares path data, markers and labels with coordinates
 * worked out by hand. Most tests draw once through drawPlot, then change the plot by a range, a
 * property or a selection and read the SVG under the same root again. A changed range shows only
 * after the plot is called on the root once more, while highlight and clear act at once.
 */
import { describe, expect, it } from 'vitest';
import Area from '../../../../../src/kaw/viz/classic/modules/manifests/xy/Area.ts';
import DataGraphics from '../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot, labelPlot, labelsOf, markersOf } from '../../../../support/classicPlots.ts';

const SIZE = { width: 200, height: 100 };
/**
 * Each row is a series and each column a category; the first row sets the number of categories.
 */
const tableOf = (...rows: (number | null)[][]) =>
  crosstable(
    [{ land: rows[0].map((_, index) => index) }, { year: rows.map((_, index) => index) }],
    [{ sales: rows }],
  );

describe('areas', () => {
  it('are stacked from the last series on, where a missing value takes no room', () => {
    const { plot, root } = drawPlot(Area, { dataset: tableOf([1, null], [3, 4]), size: SIZE });
    const outlines = root.selectAll('.v-areabg').nodes();

    // Both stacks are 4 high, 1 + 3 and 0 + 4, and the automatic range leaves some room above
    // them.
    expect(plot.primaryDataRange()).toEqual({ min: 0, max: 4.2 });
    plot.primaryDataRange({ min: 0, max: 5, from: 'axis' });
    plot(root);
    // With 5 units on 100 pixels, a unit is 20 pixels. The last series reaches 3, so y is 40, and
    // the first adds 1 on top, so y is 20. The null has no marker, hence three.
    expect(markersOf(root).map(([x, y]) => [x, y])).toEqual([
      [50, 20],
      [50, 40],
      [150, 20],
    ]);
    expect(outlines.map((outline) => outline.getAttribute('d'))).toEqual([
      'M50,20L150,20L150,20L50,40Z',
      'M50,40L150,20L150,100L50,100Z',
    ]);
  });

  // In the middle category the second series covers only 0 to 5, which leaves no room for a label.
  // The first series lies on it from 5 to 55, so its label is near 30.
  it('have their labels on their own bands, and none where a band is too thin', () => {
    const size = { width: 400, height: 200 };
    const { plot, root } = drawPlot(Area, { dataset: tableOf([50, 50, 50], [50, 5, 50]), size });
    labelPlot(plot, { position: 'outside' });
    const labels = labelsOf(root).map(([text, , y]) => [
      text,
      Math.round(plot.primaryScale().invert(y)),
    ]);

    // the middles of the bands of the first series, then those of the second
    expect(labels).toEqual([
      ...[
        ['50', 73],
        ['50', 31],
        ['50', 73],
      ],
      ...[
        ['50', 23],
        ['50', 23],
      ],
    ]);
  });

  it('lie on the side of their values, and keep to it where they are selected', () => {
    const { plot, root } = drawPlot(Area, {
      dataset: tableOf([10, -30]),
      size: { width: 200, height: 100 },
    });
    const paths = (selector: string) =>
      root
        .selectAll(selector)
        .nodes()
        .map((path) => path.getAttribute('d'));

    plot.primaryDataRange({ min: -30, max: 10, from: 'axis' });
    plot(root);
    // 40 units on 100 pixels put zero at y 25. The line from 10 to -30 crosses it at x 75, where
    // the outline is split into two closed pieces.
    expect(paths('.v-areabg')).toEqual([
      'M50,0L75,25L75,25L50,25ZM75,25L100,50L150,100L150,25L100,25L75,25Z',
    ]);

    // The selected piece starts halfway to the neighbouring point, at x 100, and still closes
    // along the zero line.
    plot.highlight(root.selectAll('.v-datapoint').nodes()[1]);
    expect(paths('.v-areashape')).toEqual(['M100,50L150,100L150,25L100,25Z']);
  });

  it('have no outline without values', () => {
    const { root } = drawPlot(Area, { dataset: tableOf([null, null], [3, 4]), size: SIZE });
    const [empty, full] = root.selectAll('.v-areabg').nodes();
    expect([empty.getAttribute('d'), full.getAttribute('d') !== '']).toEqual(['', true]);
  });

  it.each([
    [[2, 6], { 2: 0.25, 6: 0.75 }],
    [[-2, -6], { '-2': 0.25, '-6': 0.75 }],
    [[-1, 3], { 3: 1 }],
    [[0, 0, null], {}],
  ])('show %j as shares', (values, shares) => {
    // One row per value makes each a series of its own, all stacked in a single category.
    const dataset = tableOf(...values.map((value) => [value]));
    const properties = { mode: 'percentage', maxPriValue: 50 };
    const { plot, root } = drawPlot(Area, { dataset, properties });
    const points = root
      .selectAll('.v-datapoint')
      .nodes()
      .map((node) => DataGraphics.getContext<{ val: number; value: number }>(node)!);

    // A share is the value divided by the sum of its sign's stack: 2 / 8 is 0.25, and so is -2 /
    // -8. Next to 3, the -1 gets no point, and a sum of zero gives none at all.
    expect(Object.fromEntries(points.map(({ val, value }) => [value, val]))).toEqual(shares);
    expect(plot.primaryDataRange()).toEqual({ min: 0, max: 1 });
    expect(plot.primaryScale().domain()).toEqual([0, 1]);

    // The fixed range of 0 to 1 must go with the percentage mode, or later values would be drawn
    // against shares.
    plot.properties({ mode: 'comparison' });
    expect(plot.primaryDataRange()).not.toEqual({ min: 0, max: 1 });
  });

  it('keep the colour around a selected point, and get it back everywhere', () => {
    const { plot, root } = drawPlot(Area, {
      dataset: tableOf([4, 4, 4]),
      size: { width: 300, height: 60 },
    });
    const bright = () =>
      root
        .selectAll('.v-areashape')
        .nodes()
        .map((piece) => piece.getAttribute('d'));

    plot.highlight(root.selectAll('.v-datapoint').nodes()[1]);
    expect(root.select('.v-lines').attr('opacity')).toBe('0.4');
    // The points are at x 50, 150 and 250, so the bright piece runs from 100 to 200, halfway to
    // both neighbours.
    expect(bright()).toEqual(['M100,20L150,20L200,20L200,60L150,60L100,60Z']);
    plot.clear();
    expect([root.select('.v-lines').attr('opacity'), bright()]).toEqual([null, []]);
  });
});
