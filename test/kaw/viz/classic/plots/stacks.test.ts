/*
 * Checks how stacked bars and columns place, clip and animate their segments. Each test builds a
 * small table, draws one plot and compares rounded boxes, bound values or clip shapes with numbers
 * that follow from the scale. Marks come with the last series first, so expected lists run against
 * the order of the data. The still tests use the real clock, whereas the animated ones step a fake
 * clock to look at stages in between.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import StackedBar from '../../../../../src/kaw/viz/classic/modules/manifests/xy/StackedBar.ts';
import StackedVerticalBar from '../../../../../src/kaw/viz/classic/modules/manifests/xy/StackedVerticalBar.ts';
import NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import DataGraphics from '../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot, marksOf } from '../../../../support/classicPlots.ts';

const [BLUE, GREEN, YELLOW] = ['#748cb2', '#9cc677', '#eacf5e'];
const SIZE = { width: 200, height: 200 };
/** A category whose series have the values. */
const stackOf = (...values: (number | null)[]) =>
  crosstable(
    [{ land: ['DE'] }, { year: [...values.keys()] }],
    [{ sales: values.map((value) => [value]) }],
  );
/**
 * Follows each mark's clip-path to the shape inside the clip element and gives its x, y, width and
 * height; a mark without a clip gives undefined.
 */
const cutsOf = (root: ReturnType<typeof drawPlot>['root']) =>
  root
    .selectAll('.v-datapoint')
    .nodes()
    .map((node) => /#(.*)\)/.exec(node.getAttribute('clip-path') ?? '')?.[1])
    .map((id) => id && document.getElementById(id)!.firstElementChild!)
    .map(
      (cut) =>
        cut &&
        ['x', 'y', 'width', 'height'].map((name) => Math.round(Number(cut.getAttribute(name)))),
    );

describe('stacks', () => {
  it('have the last series at the zero line, and negative values on their own side', () => {
    const dataset = stackOf(3, -2, 4);
    const bar = drawPlot(StackedBar, { dataset, size: SIZE });
    const column = drawPlot(StackedVerticalBar, { dataset, size: SIZE });

    // The positive values add up to 7 and the negative one stands alone at -2. The scale rounds
    // the upper end to 8, so ten units share 200 pixels: 20 each, with zero at 40.
    expect(bar.plot.primaryDataRange()).toEqual({ min: -2, max: 7 });
    expect(bar.plot.primaryScale().domain()).toEqual([-2, 8]);
    expect(marksOf(bar.root)).toEqual([
      [40, 50, 80, 100, YELLOW],
      [0, 50, 40, 100, GREEN],
      [120, 50, 60, 100, BLUE],
    ]);
    // Upright, zero lies at 160. The 4 fills 80 to 160, the 3 stands on it from 20 to 80, and the
    // -2 hangs from 160 to 200.
    expect(marksOf(column.root)).toEqual([
      [50, 80, 100, 80, YELLOW],
      [50, 160, 100, 40, GREEN],
      [50, 20, 100, 60, BLUE],
    ]);
  });

  it('stand beside each other when there are two value axes', () => {
    const { root } = drawPlot(StackedVerticalBar, {
      dataset: crosstable([{ land: ['DE'] }], [{ a: [[1]], b: [[1]] }, { c: [[10]] }]),
      size: { width: 250, height: 200 },
    });
    // The first two measures share an axis and thus a stack at 40; the third has its own at 130,
    // after 80 of width and a gap of 10.
    expect(marksOf(root).map(([x, , width]) => [x, width])).toEqual([
      [40, 80],
      [40, 80],
      [130, 80],
    ]);
  });

  it.each([
    [
      [3, -2, 1, 0],
      [0.75, null, 0.25, 0],
    ],
    [
      [-1, 0, -3],
      [0.25, 0, 0.75],
    ],
    [
      [0, null, 0],
      [null, null, null],
    ],
  ])(
    'of %j have shares of the whole, which negative values have only among themselves',
    (values, shares) => {
      // With 3, -2, 1 and 0 the whole is 4: the shares are 0.75 and 0.25, and the -2 has none.
      // With -1, 0 and -3 nothing is positive, so the whole is 4 again, by size. A whole of 0
      // gives no shares.
      const { plot, root, update } = drawPlot(StackedBar, {
        dataset: stackOf(...values),
        properties: { mode: 'percentage' },
      });
      // Reversed, since the last series is drawn first and the table lists the values in data
      // order.
      const drawn = () =>
        root
          .selectAll('.v-datapoint')
          .nodes()
          .map((node) => DataGraphics.getContext<{ val: number }>(node)!.val)
          .reverse();

      expect(drawn()).toEqual(shares);
      // A range handed in from an axis must not move the scale of shares, which stays at 0 to 1.
      plot.primaryDataRange({ min: 0, max: 9, from: 'axis' });
      expect([plot.primaryDataRange(), plot.primaryScale().domain()]).toEqual([
        { min: 0, max: 1 },
        [0, 1],
      ]);
      // Back in the other mode, the same data must give its raw values again, nulls and negatives
      // included.
      plot.properties({ mode: 'comparison' });
      update(stackOf(...values));
      expect(drawn()).toEqual(values);
    },
  );

  it.each([
    [StackedBar, [undefined, [0, 0, 47, 100], [-7, 0, 67, 100]]],
    [StackedVerticalBar, [undefined, [0, -7, 100, 47], [0, 0, 100, 67]]],
  ])('are round at their outer ends alone', async (bundle, cuts) => {
    const { root, count } = drawPlot(bundle, {
      dataset: stackOf(3, -2, 4),
      properties: { isRoundCorner: true },
      size: SIZE,
    });
    await vi.waitFor(() => expect(count()).toBe(1));
    // Each clip reaches 7 beyond the side where the segment meets its neighbour, so the rounding
    // there falls outside. The -2 is 40 long and its clip 47; the 3 is 60 long and its clip 67.
    // The 4 lies inside the stack and has no clip.
    expect(cutsOf(root)).toEqual(cuts);
  });
});

describe('moving stacks', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => {
    // Transitions still running are stopped before the real clock returns, so none is carried into
    // the next test.
    NodeSelection.of(document.documentElement).interrupt();
    vi.useRealTimers();
  });

  it('grow as bars side by side, pile up, and then move from where they were', () => {
    const { root, count, update } = drawPlot(StackedBar, {
      dataset: stackOf(1, 1),
      properties: { animation: { dataLoading: true, dataUpdating: true } },
      size: SIZE,
    });
    const boxes = () => marksOf(root).map((mark) => mark.slice(0, 4));

    // Both bars have their full length of 100 by now, yet lie in rows of their own, 64 thick at 32
    // and 104; piling up has still to come.
    vi.advanceTimersByTime(520);
    expect(boxes()).toEqual([
      [0, 32, 100, 64],
      [100, 104, 100, 64],
    ]);
    expect(count()).toBe(0);
    vi.advanceTimersByTime(600);
    const settled = [
      [0, 50, 100, 100],
      [100, 50, 100, 100],
    ];
    expect([boxes(), count()]).toEqual([settled, 1]);

    // Doubled values on a doubled scale give the same boxes, so neither the first frame nor the
    // last may differ from the settled state.
    update(stackOf(2, 2));
    expect(boxes()).toEqual(settled);
    vi.advanceTimersByTime(600);
    // The second drawing has reported its end, and no timer is left running.
    expect([boxes(), count(), vi.getTimerCount()]).toEqual([settled, 2, 0]);
  });
});
