/*
 * Draws bars and columns and checks their geometry, colours, value ranges, animation and selected
 * look. The tests share one pattern: drawPlot gives the plot, its root, an update function for new
 * data and a count of finished drawings, and marksOf reads position, size and fill back from the
 * SVG. Changes made on the plot itself need another call on the root before the marks are read.
 * Animated tests run on a fake clock, while others wait until the count shows that drawing has
 * ended.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import MultiAxesDataAdapter from '../../../../../src/kaw/viz/classic/data/MultiAxesDataAdapter.ts';
import Bar from '../../../../../src/kaw/viz/classic/modules/manifests/xy/Bar.ts';
import VerticalBar from '../../../../../src/kaw/viz/classic/modules/manifests/xy/VerticalBar.ts';
import NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot, marksOf } from '../../../../support/classicPlots.ts';

const LAND = { land: ['DE', 'FR', 'IT'] };
const YEAR = { year: [2020, 2021] };
const sales = (values: (number | null)[]) => crosstable([LAND], [{ sales: [values] }]);
const BLUE = '#748cb2';
const SIZE = { width: 300, height: 300 };

describe('bars and columns', () => {
  it('stand on the zero line, side by side in the band of their category', () => {
    const dataset = sales([100, -20, null]);
    const bar = drawPlot(Bar, { dataset, size: SIZE });
    const column = drawPlot(VerticalBar, { dataset, size: SIZE });

    // 120 units on 300 pixels make 2.5 pixels a unit, so zero lies 50 pixels from the left. The
    // 100 covers 50 to 300, the -20 covers 0 to 50, and the null keeps a mark without width. Each
    // band is 100 pixels, of which the bar takes the middle half.
    expect(bar.plot.primaryScale().domain()).toEqual([-20, 100]);
    expect(marksOf(bar.root)).toEqual([
      [50, 25, 250, 50, BLUE],
      [0, 125, 50, 50, BLUE],
      [50, 225, 0, 50, BLUE],
    ]);
    // The y coordinate grows downwards, so for columns zero is at 250 and the negative one hangs
    // below it.
    expect(marksOf(column.root)).toEqual([
      [25, 0, 50, 250, BLUE],
      [125, 250, 50, 50, BLUE],
      [225, 250, 50, 0, BLUE],
    ]);
  });

  it('reach as far as they are told to, and farther with their data', () => {
    const properties = { minPriValue: 20, maxPriValue: 100 };
    const domainOf = (values: number[]) =>
      drawPlot(VerticalBar, { dataset: sales(values), size: SIZE, properties })
        .plot.primaryScale()
        .domain();
    // The wished minimum of 20 does not lift the axis off zero. The wished maximum of 100 holds
    // for small values, but 200 extends it, so no column is cut off.
    expect([domainOf([5, 8, 9]), domainOf([5, 8, 200])]).toEqual([
      [0, 100],
      [0, 200],
    ]);
  });

  it('have a zero line in common when there are two value axes', () => {
    const dataset = crosstable(
      [LAND],
      [{ sales: [[1, 2, 3]] }, { cost: [[-100, 0, 50]], tax: [[5, 5, 5]] }],
    );
    const { plot, root } = drawPlot(VerticalBar, { dataset });
    const [first, second] = [plot.primaryScale(), plot.secondScale()];

    // The first axis has no negative values, yet it must leave room below zero because cost goes
    // down to -100.
    expect(first(0)).toBeCloseTo(second(0));
    expect(plot.primaryAxisTitle()).toBe('sales');
    expect(plot.secondAxisTitle()).toBe('cost & tax');
    // Precision 0 accepts a difference of less than half a pixel.
    const near = (number: number) => expect.closeTo(number, 0);
    // The first three marks are those of DE, one for each measure. A negative value has its top at
    // zero, so for cost the two ends are swapped.
    expect(marksOf(root).slice(0, 3)).toEqual(
      [
        [first(1), first(0), '#8fbadd'],
        [second(0), second(-100), '#f6a09b'],
        [second(5), second(0), '#f9c3c0'],
      ].map(([top, bottom, fill]) => [
        expect.any(Number),
        near(top),
        expect.any(Number),
        near(bottom - top),
        fill,
      ]),
    );
  });

  // The place of '*' in regionColor is that of the measure names. The last entry changes fastest:
  // with '*' first, the years alternate within sales, and with '*' last, the measures alternate
  // within 2020.
  it.each([
    ['outside', ['*', '2'], ['sales 2020', 'sales 2021', 'cost 2020', 'cost 2021']],
    ['inside', ['2', '*'], ['sales 2020', 'cost 2020', 'sales 2021', 'cost 2021']],
  ])('have the colours of the legend, with the measure names %s', (_, regionColor, legend) => {
    const dataset = crosstable(
      [{ land: ['DE'] }, YEAR],
      [{ sales: [[20], [21]] }, { cost: [[10], [11]] }],
    );
    const { plot, root } = drawPlot(Bar, {
      dataset,
      feeding: { axisLabels: ['1'], regionColor, primaryValues: ['#1'], secondaryValues: ['#2'] },
    });
    // Each value occurs once in the data, so it is enough to tell which measure and year a bar
    // belongs to.
    const names: Record<number, string> = {
      20: 'sales 2020',
      21: 'sales 2021',
      10: 'cost 2020',
      11: 'cost 2021',
    };
    const colors = Object.fromEntries(
      root
        .selectAll('.v-datapoint')
        .nodes()
        .map((node) => [
          names[NodeSelection.of(node).datum<{ val: number }>()!.val],
          node.getAttribute('fill'),
        ]),
    );
    // The palette may be written in capitals, so both sides are compared in lower case.
    expect(legend.map((name) => colors[name])).toEqual(
      plot.colorPalette().map((color: string) => color.toLowerCase()),
    );
  });

  it('belong to the value axis of their category where that names the measure', () => {
    const dataset = crosstable(
      [{ land: ['DE', 'FR'] }],
      [{ sales: [[1, 2]] }, { cost: [[30, 40]] }],
    );
    const { plot, root } = drawPlot(Bar, {
      dataset,
      feeding: { axisLabels: ['1', '*'], primaryValues: ['#1'], secondaryValues: ['#2'] },
    });
    // With the measure names on the category axis, the bars alternate between sales and cost
    // within each land, and so do the scales. Zero is at pixel 0, so the scaled value is also the
    // width of the bar.
    const ends = [
      plot.primaryScale()(1),
      plot.secondScale()(30),
      plot.primaryScale()(2),
      plot.secondScale()(40),
    ];
    expect(marksOf(root).map(([, , width]) => width)).toEqual(
      ends.map((end) => expect.closeTo(end, 1)),
    );
    expect(plot.colorPalette()).toHaveLength(1);
  });

  it('keep a range that the axis has fixed, and take open ends and a dropped one from the data', () => {
    const { plot, root, update } = drawPlot(Bar, { dataset: sales([10, 50, 90]), size: SIZE });

    // A minimum above the maximum is no usable range, and the axis keeps following the data.
    plot.primaryDataRange({ min: 10, max: 5, from: 'axis' });
    expect(plot.primaryScale().domain()).toEqual([0, 100]);
    // An undefined end stays open: only the 20 is fixed, and the 100 comes from the data.
    plot.primaryDataRange({ min: 20, max: undefined, from: 'axis' });
    expect(plot.primaryDataRange()).toEqual({ min: 20, max: 100 });

    update(sales([10, 50, 900]));
    // The fixed 20 survives new data, while the open end grows with 900 to 1000. With 980 units on
    // 300 pixels, zero falls at -6.1, and a value of 50 is 15.3 pixels long.
    expect(plot.primaryScale().domain()).toEqual([20, 1000]);
    // the bar begins outside, where the plot's clip path hides it
    expect(marksOf(root)[1].slice(0, 3)).toEqual([-6.1, 125, 15.3]);
    expect(root.attr('clip-path')).toBe(`url(#${root.select('clipPath').attr('id')})`);

    // Null gives up the fixed minimum too, so zero is back on the axis.
    plot.primaryDataRange(null);
    expect(plot.primaryScale().domain()).toEqual([0, 1000]);
  });

  it('tell what they stand for', () => {
    const dataset = crosstable(
      [LAND, YEAR],
      [
        {
          sales: [
            [1, 2, 3],
            [4, 0, 6],
          ],
        },
      ],
    );
    const { plot, root } = drawPlot(VerticalBar, { dataset });
    // Marks come category by category: 1 and 4 for DE, then 2 and 0 for FR. The fourth is
    // therefore the zero, which still has an element and can be asked for its data.
    const [, , , zero] = root.selectAll('.v-datapoint').nodes();

    expect(plot.getDataOfDataPoint(zero)).toEqual({
      dimension: [
        { key: 'land', value: 'FR' },
        { key: 'year', value: 2021 },
      ],
      measure: [{ key: 'sales', value: 0 }],
      context: NodeSelection.of(zero as SVGElement).datum<{ ctx: unknown }>()!.ctx,
    });
    expect(plot.getDataOfDataPoint(null)).toEqual({});
  });

  it('show a rule only as long as it holds', () => {
    const formatRules = [{ condition: [{ sales: { min: 50 } }], color: '#ff0000' }];
    const { root, update } = drawPlot(VerticalBar, {
      dataset: sales([10, 60, null]),
      properties: { formatRules },
    });
    // Index 4 of a mark is its fill.
    const fills = () => marksOf(root).map((mark) => mark[4]);

    expect(fills()).toEqual([BLUE, '#ff0000', BLUE]);
    // The elements are reused for new data, so a colour set by the rule has to be taken back as
    // well as given.
    update(sales([70, 20, 30]));
    expect(fills()).toEqual(['#ff0000', BLUE, BLUE]);
  });

  it('follow the data in number, down to none at all', () => {
    const { plot, root, update, count } = drawPlot(Bar, {
      dataset: crosstable(
        [LAND, YEAR],
        [
          {
            sales: [
              [1, 2, 3],
              [4, 5, 6],
            ],
          },
        ],
      ),
    });
    update(crosstable([{ land: ['DE'] }], [{ sales: [[1]] }]));
    expect(marksOf(root)).toHaveLength(1);
    // An adapter without data must clear the bars and still count as a finished drawing, the third
    // after the first one and the update.
    plot.data(new MultiAxesDataAdapter());
    plot(root);
    expect([marksOf(root), count()]).toEqual([[], 3]);
  });
});

describe('moving bars', () => {
  beforeEach(() => vi.useFakeTimers());
  // Whatever still runs on the document element is stopped before the real clock returns, so that
  // it cannot reach into the next test.
  afterEach(() => {
    NodeSelection.of(document.documentElement).interrupt();
    vi.useRealTimers();
  });
  const animation = { dataLoading: true, dataUpdating: true, resizing: false };

  // The second entry is the index of the coordinate along the value axis, 0 for x and 1 for y; two
  // places on is the matching size. The third is the pixel of zero for values from -20 to 100.
  it.each([
    [Bar, 0, 50],
    [VerticalBar, 1, 250],
  ])('grow from the zero line one after another', (bundle, along, zero) => {
    const { root, count } = drawPlot(bundle, {
      dataset: crosstable([{ land: ['DE', 'FR'] }], [{ sales: [[100, -20]] }]),
      properties: { animation },
      size: SIZE,
    });
    expect(marksOf(root).map((mark) => [mark[along], mark[along + 2]])).toEqual([
      [zero, 0],
      [zero, 0],
    ]);

    // After 490 ms the first bar has its full 250 pixels and the second has not begun. Only when
    // the second is done, within the next 300 ms, is the drawing counted.
    vi.advanceTimersByTime(490);
    expect(marksOf(root).map((mark) => mark[along + 2])).toEqual([250, 0]);
    expect(count()).toBe(0);
    vi.advanceTimersByTime(300);
    expect(marksOf(root).map((mark) => mark[along + 2])).toEqual([250, 50]);
    expect(count()).toBe(1);
  });

  it('end where the last data wants them, and say so once', () => {
    const { root, count, update } = drawPlot(Bar, {
      dataset: sales([100, 100, 100]),
      properties: { animation, isRoundCorner: true },
      size: SIZE,
    });
    vi.advanceTimersByTime(500);
    // Both updates arrive while bars may still be moving. The earlier animations must neither go
    // on towards old values nor report their end, so the count is 1 and not 3.
    update(sales([50, 100, -50]));
    vi.advanceTimersByTime(500);
    update(sales([100, 50, 50]));
    vi.advanceTimersByTime(5000);

    // On an axis from 0 to 100, the last data gives 300, 150 and 150 pixels.
    expect(marksOf(root).map(([x, , width]) => [x, width])).toEqual([
      [0, 300],
      [0, 150],
      [0, 150],
    ]);
    expect(count()).toBe(1);
    expect(vi.getTimerCount()).toBe(0);
  });

  it('leave nothing behind, and nobody else without what they share', () => {
    // The effect manager comes in through the context and may serve other plots, so destroying
    // this plot must leave it alone.
    const effectManager = { register: () => 'blue', destroy: vi.fn() };
    const { plot, root, count } = drawPlot(Bar, {
      dataset: sales([1, 2, 3]),
      properties: { animation },
      context: { effectManager },
    });
    plot.destroy();
    // A second call has to do no harm. The animation that was cut short does not count as
    // finished.
    plot.destroy();

    expect([root.node()!.outerHTML, vi.getTimerCount(), count()]).toEqual(['<g></g>', 0, 0]);
    expect(effectManager.destroy).not.toHaveBeenCalled();
  });
});

describe('the look of bars', () => {
  it.each([false, true])(
    'tells which are selected and which is under the pointer, with round corners: %s',
    async (isRoundCorner) => {
      const { plot, root, count } = drawPlot(Bar, {
        dataset: sales([10, 20, 30]),
        properties: { isRoundCorner, colorPalette: ['#646464'] },
      });
      // The looks are read only after the drawing has ended, since an animation could still be
      // changing the same attributes.
      await vi.waitFor(() => expect(count()).toBe(1));
      const [first, second] = root.selectAll('.v-datapoint').nodes();
      const looks = () =>
        root
          .selectAll('.v-datapoint')
          .nodes()
          .map((node) => [
            ['selected', 'hover']
              .filter((state) => node.classList.contains(`v-datapoint-${state}`))
              .join(),
            node.getAttribute('fill-opacity'),
            isRoundCorner ? null : node.getAttribute('stroke'),
          ]);
      // The border is the fill made darker: each channel goes from 100 to 70, that is from 64 to
      // 46 in hexadecimal. With round corners the stroke is not compared.
      const border = isRoundCorner ? null : '#464646';
      const none = isRoundCorner ? null : 'none';

      plot.clear(true);
      plot.highlight([first]);
      plot.highlight(second, true);
      // While something is selected, the other bars are faint. Being under the pointer adds a
      // border but does not lift the opacity of 0.4.
      expect(looks()).toEqual([
        ['selected', '1', border],
        ['hover', '0.4', border],
        ['', '0.4', none],
      ]);
      // The second argument says whether the bar stays selected. With false the second bar loses
      // its border but stays faint, as the first is still selected; with true the first keeps its
      // look.
      plot.unhighlight(second, false, false);
      plot.unhighlight(first, true, false);
      expect(looks()).toEqual([
        ['selected', '1', border],
        ['', '0.4', none],
        ['', '0.4', none],
      ]);
      plot.clear();
      expect(looks()).toEqual([1, 2, 3].map(() => ['', '1', none]));
    },
  );

  it('has round corners at the outer end', async () => {
    const { root, count } = drawPlot(Bar, {
      dataset: sales([100, -20, null]),
      properties: { isRoundCorner: true },
      size: { width: 300, height: 96 },
    });
    await vi.waitFor(() => expect(count()).toBe(1));

    const cuts = root
      .selectAll('.v-datapoint')
      .nodes()
      .map((bar) => {
        // The clip path is given as url(#id), and the id leads to the rectangle that cuts the bar.
        const id = /#(.*)\)/.exec(bar.getAttribute('clip-path')!)![1];
        const cut = document.getElementById(id)!.firstElementChild!;
        return ['x', 'width', 'height', 'rx'].map((name) => Number(cut.getAttribute(name)));
      });
    // bars are 16 pixels high
    expect(cuts).toEqual([
      [-4, 254, 16, 4],
      [0, 54, 16, 4],
      [-4, 0, 16, 4],
    ]);
  });

  it('can be images, which come from harmless addresses', () => {
    const { root, plot } = drawPlot(Bar, {
      dataset: sales([1, 2, 3]),
      properties: { imageFill: true, imagePalette: ['', 'coin.png'] },
    });
    const paint = marksOf(root)[0][4]!;

    // The fill of a bar refers to the pattern by its id, and the pattern holds the image.
    expect(root.select(`pattern`).attr('id')).toBe(/#(.*)\)/.exec(String(paint))![1]);
    expect(root.select('image').attr('href')).toBe('coin.png');
    // Without any images the bars fall back to the plain colour, and the unused pattern is
    // removed.
    plot.properties({ imagePalette: [] });
    plot(root);
    expect([marksOf(root)[0][4], root.select('pattern').isEmpty()]).toEqual([BLUE, true]);
  });
});
