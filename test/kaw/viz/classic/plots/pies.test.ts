/*
 * Checks pies, donuts and pies with depth by the paths, colours, labels and offsets they draw.
 * Flat pies are compared with exact arcs, and their selected sectors are followed through an
 * animation on fake timers. Pies with depth are taken apart into their paths, and the height of a
 * sector is read from the distance between its bottom and top. One test goes through a whole
 * chart, because small members are summed up before the data reaches the plot.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Pie from '../../../../../src/kaw/viz/classic/modules/manifests/Pie.ts';
import PieWithDepth from '../../../../../src/kaw/viz/classic/modules/manifests/PieWithDepth.ts';
import type NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import SVG from '../../../../../src/kaw/viz/framework/common/util/SVG.ts';
import installTextMeasuring from '../../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { createClassicChart } from '../../../../support/classicCharts.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot, labelPlot, labelsOf } from '../../../../support/classicPlots.ts';

const BLUE = '#748cb2';
const GREEN = '#9cc677';
const YELLOW = '#eacf5e';
const sales = (...values: (number | null)[]) =>
  crosstable([{ land: values.map((_, index) => `L${index}`) }], [{ sales: [values] }]);
const marksIn = (root: NodeSelection<any, any>) =>
  root.selectAll<SVGElement>('.v-datapoint').nodes();

beforeEach(installTextMeasuring);

describe('pies', () => {
  const quarter = 'A100,100 0 0,1';
  // A height of 216 leaves a radius of 100 and 8 pixels at the top and bottom, which is as far as
  // a selected sector moves out.
  const SIZE = { width: 300, height: 216 };

  it('give each member its share from the top on, and its colour whatever the others have', () => {
    // Only 10 and 30 have sectors, a quarter and three quarters. The others draw nothing but still
    // use up their colours, so the third member is yellow and not green.
    const dataset = sales(10, null, 30, -5, 0);
    const { root, plot } = drawPlot(Pie, { dataset, size: SIZE });

    // The larger sector spans 270 degrees and is drawn as two arcs that meet in its middle, at
    // -70.7107,70.7107.
    expect(
      marksIn(root).map((node) => [node.getAttribute('d'), node.getAttribute('fill')]),
    ).toEqual([
      [`M0,-100${quarter} 100,0L0,0Z`, BLUE],
      [`M100,0A100,100 0 0,1 -70.7107,70.7107A100,100 0 0,1 0,-100L0,0Z`, YELLOW],
    ]);
    expect(
      plot
        .colorPalette()
        .slice(0, 2)
        .map((color: string) => color.toLowerCase()),
    ).toEqual([BLUE, GREEN]);
  });

  it.each(['pies', 'donuts'])(
    'move selected sectors out with their labels, but never the only one: %s',
    (kind) => {
      vi.useFakeTimers();
      const properties = { isDonut: kind === 'donuts' };
      const dataset = sales(10, 30);
      const { root, plot, update } = drawPlot(Pie, { dataset, size: SIZE, properties });
      labelPlot(plot, { paintingMode: 'polarCoordinate' });
      const [[, x, y]] = labelsOf(root);
      const [first, second] = marksIn(root);
      // The offset sits on the parent of the mark and not on the mark itself.
      const offsetOf = (node: Element) => Object.values(SVG.translationOf(node.parentElement!));
      const labelWay = () => [labelsOf(root)[0][1] - x, labelsOf(root)[0][2] - y].map(Math.sign);
      // 8 pixels in the direction of its middle, which is the upper right
      const out = [expect.closeTo(5.66, 1), expect.closeTo(-5.66, 1)];

      // The pointer comes and goes over a sector that is already selected. That must not bring it
      // back in.
      plot.highlight(first);
      plot.highlight(first, true);
      plot.unhighlight(first, true);
      vi.runAllTimers();
      expect([offsetOf(first), offsetOf(second), labelWay()]).toEqual([out, [0, 0], [1, -1]]);

      // No timer runs between this call and the check, so with the third argument the sector has
      // to be back at once.
      plot.unhighlight(first, false, true);
      expect(offsetOf(first)).toEqual([0, 0]);

      // Now a single member fills the pie. Moving it out would shift the whole circle, so it stays
      // although it is selected.
      update(sales(10));
      plot.highlight(marksIn(root));
      expect(offsetOf(first)).toEqual([0, 0]);
      vi.useRealTimers();
    },
  );

  it.each([
    ['sales', [10], 'sales'],
    ['a measure whose name is far too long for this', [10], /^a mea.*\.\.\.$/],
    ['sales', [0, -10, null], undefined],
  ])('have the name of the measure in the hole of a donut: %s %j', (name, values, title) => {
    const dataset = crosstable([{ land: values.map(String) }], [{ [name]: [values] }]);
    const { root } = drawPlot(Pie, { dataset, size: SIZE, properties: { isDonut: true } });
    const text = root.select('text').node();

    // A name that is too long ends in three dots. Where no value is above zero there is no sector
    // and no text either, so the title is undefined.
    expect(text?.firstChild?.textContent).toEqual(
      title instanceof RegExp ? expect.stringMatching(title) : title,
    );
  });

  it('tell themselves what the sector is that sums up small members', () => {
    const { chart } = createClassicChart({
      type: 'pie',
      dataset: sales(50, 3, 2, 1),
      options: { dataTransform: { autoBinning: { enable: true, binNumber: 2 } } },
    });
    // The plot is taken from the modules of the chart, since the summed sector comes from the
    // transformation of the chart's data.
    const plot = (chart.controller!.rootUIComponent as any).modules()['root.main.plot'];

    // Two sectors are left: 50 stays as it is, and 3, 2 and 1 become one of 6. An ordinary sector
    // answers null, and only the summed one describes itself, with an empty value under the key
    // Others.
    expect(marksIn(plot.parent()).map(plot.getDataOfDataPoint)).toEqual([
      null,
      {
        context: expect.anything(),
        dimension: [{ key: 'Others', value: '' }],
        measure: [{ key: 'sales', value: 6 }],
      },
    ]);
  });
});

describe('pies with depth', () => {
  const SIZE = { width: 217.4, height: 1000 };
  // Returns the sectors in the order they are drawn, with colour, height and number of paths. The
  // first path is the bottom and the last one the top. The pattern reads the y where each begins,
  // so M0,-100A would give -100, and the difference of the two is the height.
  const drawSolid = (sizes: (number | null)[], depths: (number | null)[]) => {
    const land = sizes.map((_, index) => `L${index}`);
    const dataset = crosstable([{ land }], [{ sales: [sizes] }, { cost: [depths] }]);
    const { root } = drawPlot(PieWithDepth, { dataset, size: SIZE });

    return marksIn(root).map((node) => {
      const paths = [...node.querySelectorAll('path')].map((path) => path.getAttribute('d')!);
      const [bottom, top] = [paths[0], paths.at(-1)!].map((path) =>
        Number(/,([^A]*)A/.exec(path)![1]),
      );
      return {
        color: node.getAttribute('fill'),
        height: Math.round(bottom - top),
        count: paths.length,
      };
    });
  };

  it('raise each member by its second value, leave out negative ones, and draw near ones last', () => {
    // The greatest depth, 4, gives a height of 50, so 2 gives 25, and -4 gives none. The sizes
    // null and -40 have no sector. The third member is drawn last, after the fifth, because nearer
    // sectors have to cover those behind them.
    expect(drawSolid([10, null, 80, -40, 10], [2, 1, 4, 1, -4])).toEqual([
      { color: BLUE, height: 25, count: expect.any(Number) },
      { color: '#d16a7c', height: 0, count: expect.any(Number) },
      { color: YELLOW, height: 50, count: expect.any(Number) },
    ]);
  });

  it('have no cuts when there is one member, and no height when none has any', () => {
    // bottom, back, front and top
    expect(drawSolid([5], [3])).toEqual([{ color: BLUE, height: 50, count: 4 }]);
    // The greatest depth is 0 here, and dividing by it would give NaN. Both heights have to be 0
    // instead.
    expect(drawSolid([5, 5], [0, null]).map(({ height }) => height)).toEqual([0, 0]);
  });

  it('are labelled with their sizes, as flat ones', () => {
    const dataset = crosstable([{ land: ['DE', 'FR'] }], [{ sales: [[5, 6]] }, { cost: [[1, 2]] }]);
    const { plot, root } = drawPlot(PieWithDepth, { dataset, size: { width: 400, height: 300 } });

    labelPlot(plot);
    // The labels show the first measure. The depths 1 and 2 appear nowhere.
    expect(labelsOf(root).map(([text]) => text)).toEqual(['5', '6']);
  });

  it('have no label on a sector that is hidden behind a higher one', () => {
    // The same numbers serve as size and depth, so the largest sectors are also the highest and
    // cover the small ones. Four of the eight labels are left, in another order than that of the
    // data.
    const sizes = [495, 207, 165, 382, 130, 36, 75, 73];
    const land = sizes.map((_, index) => `L${index}`);
    const dataset = crosstable([{ land }], [{ sales: [sizes] }, { cost: [sizes] }]);
    const { plot, root } = drawPlot(PieWithDepth, { dataset, size: { width: 800, height: 600 } });

    labelPlot(plot);
    expect(labelsOf(root).map(([text]) => text)).toEqual(['495', '382', '207', '165']);
  });
});
