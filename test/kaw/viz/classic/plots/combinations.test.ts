/*
 * Checks the plot that draws bars and lines together in one chart with a primary and a secondary
 * value axis. The tests draw a small crosstable and read the marks back from the SVG nodes, as
 * bound values with fills, as sizes or as counts by class. Where a test changes the plot, it calls
 * `plot(root)` again to redraw into the same group. The last tests run on fake timers, where
 * `count()` tells how many drawings have reported their end.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Line from '../../../../../src/kaw/viz/classic/modules/line.ts';
import Combination from '../../../../../src/kaw/viz/classic/modules/manifests/xy/Combination.ts';
import NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot, markersOf, type PlotOptions } from '../../../../support/classicPlots.ts';

const LAND = { land: ['DE', 'FR'] };
const sales = { sales: [[10, 20]], cost: [[5, 8]] };
const dual = crosstable([LAND], [sales, { share: [[1, 2]], tax: [[3, 4]] }]);
const draw = (options: Partial<PlotOptions>) =>
  drawPlot(Combination, { dataset: dual, ...options });
type Root = ReturnType<typeof drawPlot>['root'];

/** The colour and the values of each series, those of bars by category. */
const marksIn = (root: Root, selector: string) =>
  root
    .selectAll<SVGElement>(selector)
    .nodes()
    .map((node) => [
      NodeSelection.of(node).datum<{ val: number }>()!.val,
      node.getAttribute('fill'),
    ]);

describe('a combination', () => {
  it('draws each measure in its shape, with the colours of the whole chart', () => {
    const { plot, root } = draw({
      properties: {
        dataShape: { primaryAxis: ['line', 'bar'], secondaryAxis: ['bar'] },
        primaryValuesColorPalette: ['#000001', '#000002'],
        secondaryValuesColorPalette: ['#000003', '#000004'],
        line: { marker: { shape: ['cross', 'diamond'] } },
      },
    });
    expect(marksIn(root, 'rect.v-datapoint')).toEqual([
      [5, '#000002'],
      [1, '#000003'],
      [8, '#000002'],
      [2, '#000003'],
    ]);
    // Tax has no entry in `secondaryAxis` and becomes a line. Colours go by a measure's place on
    // its axis, not among the bars or the lines: cost is the second primary measure, so its bars
    // take #000002 though no primary bars come before them.
    expect(marksIn(root, 'path.v-datapoint')).toEqual([
      [10, '#000001'],
      [20, '#000001'],
      [3, '#000004'],
      [4, '#000004'],
    ]);
    expect(plot.shapePalette()).toEqual([
      'cross',
      'squareWithRadius',
      'squareWithRadius',
      'diamond',
    ]);
  });

  it('has one scale for both shapes on an axis', () => {
    const { plot, root } = draw({ size: { width: 400, height: 200 } });

    expect(plot.primaryDataRange()).toEqual({ min: 0, max: 20.5 });
    plot.primaryDataRange({ min: -50, max: 0, from: 'axis' });
    plot(root);
    const [bar] = root.selectAll('rect.v-datapoint').nodes();
    // 200 pixels for 50 units make 4 per unit: the bar of 10 is 40 high, and a value of 5 lies 20
    // above the upper edge, at -20. The x of 100 is the middle of the first of two categories,
    // both 200 wide.
    expect([plot.primaryScale().domain(), bar.getAttribute('height')]).toEqual([[-50, 0], '40']);
    expect(markersOf(root)[2].slice(0, 2)).toEqual([100, -20]);
  });

  it('stays together where the categories name the measures', () => {
    const { root } = draw({
      dataset: crosstable([LAND], [{ sales: [[10, 20]], cost: [[5, 8]] }]),
      feeding: { axisLabels: ['*', '1'], primaryValues: ['#1'] },
      properties: { colorPalette: ['#000001'] },
    });
    // Sales fills two categories and cost the other two, where the bars keep a rect without a
    // value.
    expect(marksIn(root, 'rect.v-datapoint').map(([value]) => value)).toEqual([10, 20, null, null]);
    // its only series is a bar in one category and a line in the other
    expect(marksIn(root, 'path.v-datapoint')).toEqual([
      [5, '#000001'],
      [8, '#000001'],
    ]);
  });

  it('hands what happens to its marks to the plot that has drawn them', () => {
    const { plot, root } = draw({});
    const [bar, marker] = ['rect', 'path'].map((tag) => root.select(`${tag}.v-datapoint`).node()!);
    const opacities = () => [bar, marker].map((mark) => mark.getAttribute('fill-opacity'));
    const lines = () => root.select('.v-lines').attr('opacity');

    plot.clear(true);
    expect([opacities(), lines()]).toEqual([['0.4', '0.4'], '0.4']);
    // The list mixes nodes of both shapes, while `unhighlight` gets a single node; both forms have
    // to reach the right plot.
    plot.highlight([bar, marker]);
    expect(opacities()).toEqual(['1', '1']);
    plot.unhighlight(marker);
    expect(opacities()).toEqual(['1', '0.4']);
    plot.clear();
    expect([opacities(), lines()]).toEqual([['1', '1'], null]);
  });

  it('colours bars and lines by its rules', () => {
    // The two entries of the condition are alternatives: sales of 20 is a bar, cost of 8 a marker,
    // and both turn red.
    const formatRules = [{ condition: [{ sales: 20 }, { cost: 8 }], color: '#ff0000' }];
    const { root } = draw({ properties: { formatRules } });
    const red = marksIn(root, '.v-datapoint').filter(([, fill]) => fill === '#ff0000');
    expect(red.map(([value]) => value)).toEqual([20, 8]);
  });

  it('has other plots when shapes or direction change, and leaves nothing of the former', () => {
    const { plot, root, count } = draw({});
    const counts = () =>
      ['.v-combination', '.v-column', '.v-bar', '.v-dataline'].map((one) =>
        root.selectAll(one).size(),
      );

    // By default one of the four measures is drawn as bars and three as lines; with both shape
    // lists empty, all four become lines.
    expect(counts()).toEqual([2, 2, 0, 3]);
    plot.properties({ orientation: 'horizontal' }).size({ width: 300, height: 200 });
    plot(root);
    expect(counts()).toEqual([2, 0, 2, 3]);
    plot.properties({ dataShape: { primaryAxis: [], secondaryAxis: [] } });
    plot(root);
    expect([counts(), count()]).toEqual([[1, 0, 0, 4], 3]);
    plot.destroy();
    expect(root.node()!.outerHTML).toBe('<g></g>');
  });
});

describe('a combination that moves', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('waits for both shapes, and starts anew with new data', () => {
    const { count, update } = draw({
      properties: { animation: { dataLoading: true, dataUpdating: true } },
    });

    vi.advanceTimersByTime(400);
    // The new data arrive while the first movement is still running. 900 ms after the first start
    // nothing has been reported, and in the end there is one report, not two, with no timer left
    // over.
    update(dual);
    vi.advanceTimersByTime(500);
    expect(count()).toBe(0);
    vi.advanceTimersByTime(1000);
    expect([count(), vi.getTimerCount()]).toEqual([1, 0]);
  });

  it('does not wait for ever', () => {
    const silent = vi.spyOn(Line.prototype, 'render').mockReturnThis();
    const { count } = draw({});

    // The line's `render` does nothing here, so its end never comes. The combination still
    // reports, between 5030 and 5050 ms.
    vi.advanceTimersByTime(5030);
    expect([count(), silent.mock.calls.length]).toEqual([0, 1]);
    vi.advanceTimersByTime(20);
    expect(count()).toBe(1);
  });
});
