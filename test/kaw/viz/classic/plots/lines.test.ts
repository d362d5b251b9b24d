/*
 * Draws line plots from small crosstables and compares marker places, path strings and opacities
 * with numbers that can be worked out by hand for a plot of 400 by 200 pixels. A test gets the
 * plot function and the root it was drawn into from drawPlot, changes the state through highlight,
 * unhighlight, clear or a second draw, and then reads the SVG attributes again. The mobile check
 * is mocked before each test. The moving lines also run on fake timers, so their tests decide how
 * far an animation has come.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import HorizontalLine from '../../../../../src/kaw/viz/classic/modules/manifests/xy/HorizontalLine.ts';
import Line from '../../../../../src/kaw/viz/classic/modules/manifests/xy/Line.ts';
import NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import UADetector from '../../../../../src/kaw/viz/framework/common/util/UADetector.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot, markersOf } from '../../../../support/classicPlots.ts';

const LAND = ['DE', 'FR', 'IT', 'ES'];
const SIZE = { width: 400, height: 200 };
/**
 * Each argument is one series, named by year from 2020 on. The categories are cut from LAND by the
 * length of the first row, so the rows need equal lengths and can hold at most four values.
 */
const sales = (...rows: (number | null)[][]) =>
  crosstable(
    [{ land: LAND.slice(0, rows[0].length) }, { year: rows.map((_, index) => 2020 + index) }],
    [{ sales: rows }],
  );
const BLUE = '#748cb2';
type Root = ReturnType<typeof drawPlot>['root'];

const pathsOf = (root: Root) =>
  root
    .selectAll('.v-dataline')
    .nodes()
    .map((line) => line.getAttribute('d'));
/**
 * Gives start and end x of each bright segment as numbers, which is enough to tell which two
 * neighbours it joins.
 */
const lightLines = (root: Root) =>
  root
    .selectAll('.v-lightline')
    .nodes()
    .map((line) => [line.getAttribute('x1'), line.getAttribute('x2')].map(Number));

beforeEach(() => {
  vi.spyOn(UADetector, 'isMobile').mockReturnValue(false);
});

describe('lines', () => {
  it('run through the middle of each category, and break where a value is missing', () => {
    // Four categories over 400 pixels have their middles at 50, 150, 250 and 350. On a scale from
    // 0 to 10 over 200 pixels a value lies at 200 - 20 * value, so 4 is at 120, 0 at 200 and 8 at
    // 40. The missing second value has no marker at 150, while the 0 has one.
    const dataset = sales([4, null, 0, 8]);
    const standing = drawPlot(Line, { dataset, size: SIZE });
    const lying = drawPlot(HorizontalLine, {
      dataset,
      size: SIZE,
      properties: { orientation: 'horizontal' },
    });

    expect([standing.plot.primaryScale().domain(), lying.plot.primaryScale().domain()]).toEqual([
      [0, 10],
      [0, 10],
    ]);
    expect(markersOf(standing.root)).toEqual([
      [50, 120, BLUE],
      [250, 200, BLUE],
      [350, 40, BLUE],
    ]);
    // The value before the gap has no neighbour to be joined with, so it becomes a segment without
    // length, and the path starts again at 250.
    expect(pathsOf(standing.root)).toEqual(['M50,120L50,120M250,200L350,40']);
    // Lying, the value runs along the 400 pixels, 40 for each unit, and the four categories are 50
    // high each: 4 is at x 160, and the first middle at y 25.
    expect(markersOf(lying.root)).toEqual([
      [160, 25, BLUE],
      [0, 125, BLUE],
      [320, 175, BLUE],
    ]);
  });

  // The room is a fortieth of the span from lowest to highest, zero included: 0.25 for a span of
  // 10, and 0.5 for one of 20. An end that is zero itself gets none.
  it.each([
    [[2, 4, 10], { min: 0, max: 10.25 }],
    [[-10, -4], { min: -10.25, max: 0 }],
    [[-10, 10], { min: -10.5, max: 10.5 }],
  ])('leave room beyond the values %j', (values, range) => {
    const { plot } = drawPlot(Line, { dataset: sales(values), size: SIZE });
    expect(plot.primaryDataRange()).toEqual(range);
  });

  it('are drawn on the axis of their measure where the categories name it', () => {
    const { plot, root } = drawPlot(Line, {
      dataset: crosstable([{ land: ['DE', 'FR'] }], [{ sales: [[1, 2]] }, { cost: [[300, 400]] }]),
      feeding: { axisLabels: ['1', '*'], primaryValues: ['#1'], secondaryValues: ['#2'] },
      size: SIZE,
    });
    // The expected heights come from the plot's own two scales, so a cost of 300 that was placed
    // on the axis of the sales would differ from them.
    const [first, second] = [plot.primaryScale(), plot.secondScale()];
    const heights = [first(1), first(2), second(300), second(400)].map((y) => Math.round(y));

    expect(markersOf(root).map(([, y]) => Math.round(y))).toEqual(heights);
    // The measures are told apart by their categories here, so one colour is enough for both.
    expect(plot.colorPalette()).toHaveLength(1);
  });

  // A size of 32 is kept but 40 comes back as 6, so a size that isn't accepted is replaced and not
  // cut down to the nearest limit.
  it.each([
    [{ marker: { size: 40 }, width: 0 }, 6, 2],
    [{ marker: { size: 32 }, width: 7 }, 32, 7],
  ])('with %j have markers of %i and a width of %i', (properties, size, width) => {
    const { plot } = drawPlot(Line, { dataset: sales([1]), properties });
    expect([plot.properties().marker.size, plot.properties().width]).toEqual([size, width]);
  });

  it('are bright between selected neighbours while the rest is grey', () => {
    const { plot, root } = drawPlot(Line, { dataset: sales([1, 2, 3, 4]), size: SIZE });
    const [first, second, third, fourth] = root.selectAll('.v-datapoint').nodes();

    plot.clear(true);
    // Just the first two are neighbours, so one bright segment from 50 to 150 lies over the greyed
    // lines; the fourth point is selected without a partner.
    plot.highlight([first, second, fourth]);
    expect(root.select('.v-lines').attr('opacity')).toBe('0.4');
    expect(lightLines(root)).toEqual([[50, 150]]);
    // This adds to the selection and doesn't replace it: with all four selected there are three
    // segments. Taking the second away then leaves the pair of third and fourth, from 250 to 350.
    plot.highlight(third);
    expect(lightLines(root)).toHaveLength(3);
    plot.unhighlight(second);
    expect(lightLines(root)).toEqual([[250, 350]]);
    plot.clear();
    expect([lightLines(root), root.select('.v-lines').attr('opacity')]).toEqual([[], null]);
  });

  it('show hidden markers only while they are selected or under the pointer', () => {
    const { plot, root } = drawPlot(Line, {
      dataset: sales([1, 2, 3]),
    });
    // The new property shows after the plot is called again, so the marks are collected after that
    // second draw.
    plot.properties({ marker: { visible: false } });
    plot(root);
    const marks = root.selectAll('.v-datapoint').nodes();
    const opacities = () => marks.map((mark) => mark.getAttribute('fill-opacity')).join('');

    expect(opacities()).toBe('000');
    plot.highlight(marks[0]);
    // The second argument stands for the pointer. Such a mark is shown without being selected, and
    // unhighlight hides it again while the selected first one stays.
    plot.highlight(marks[1], true);
    expect(opacities()).toBe('110');
    plot.unhighlight(marks[1]);
    expect(opacities()).toBe('100');
    plot.clear();
    expect(opacities()).toBe('000');
  });

  it.each([
    [60, '1'],
    [4, '0'],
  ])('show markers unless they cover each other, in a plot of %i pixels', (width, opacity) => {
    // Four categories have 15 pixels each in a width of 60, but a single pixel each in a width of
    // 4, where the markers would cover each other.
    const size = { width, height: 100 };
    const { root } = drawPlot(Line, { dataset: sales([1, 2, 3, 4]), size });
    expect(root.select('.v-datapoint').attr('fill-opacity')).toBe(opacity);
  });

  it('begin with the selection of the data, and keep it there', () => {
    const { plot, root } = drawPlot(Line, { dataset: sales([1, 2, 3]) });
    const adapter = plot.data();
    const [cells] = adapter.getMeasureValuesGroupDataByIdx(0).values[0].rows;
    // The selection is written into the cells of the adapter itself. Setting the data and drawing
    // again lets the plot begin with it.
    for (const [index, cell] of cells.entries()) {
      cell.info = { defaultSelection: { isSelected: index === 1 } };
    }
    plot.data(adapter);
    plot(root);

    const marks = root.selectAll('.v-datapoint').nodes();
    expect(marks.map((mark) => mark.getAttribute('fill-opacity'))).toEqual(['0.4', '1', '0.4']);
    plot.highlight(marks[2]);
    plot.unhighlight(marks[1]);
    // These are the same cell objects as above, so the plot has to write each change of the
    // selection back into the data it was given.
    expect(cells.map((cell: any) => cell.info.defaultSelection.isSelected)).toEqual([
      false,
      false,
      true,
    ]);
  });
});

describe('moving lines', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => {
    // Interrupted while the fake clock is still in place, so that a transition doesn't outlast the
    // test that began it.
    NodeSelection.of(document.documentElement).interrupt();
    vi.useRealTimers();
  });

  it('are uncovered, then follow the data, and say once that they are there', () => {
    const { root, count, update } = drawPlot(Line, {
      dataset: sales([10, 10]),
      properties: { animation: { dataLoading: true, dataUpdating: true } },
      size: SIZE,
    });
    const shapes = root.select('.v-datashapesgroup');

    expect(shapes.attr('clip-path')).toMatch(/^url/);
    vi.advanceTimersByTime(500);
    update(sales([10, 5]));
    // No time passes between the update and this check: the uncovering has to be over as soon as
    // update returns, and not after its own duration.
    expect(shapes.attr('clip-path')).toBeNull();
    vi.advanceTimersByTime(2000);

    // The scale now reaches 12, so 10 lies at 200 - 10 * 200 / 12 = 33.3 and 5 at 116.7.
    expect(markersOf(root).map(([, y]) => y)).toEqual([33.3, 116.7]);
    // The uncovering and the update together are announced once, and no timer is left waiting.
    expect([count(), vi.getTimerCount()]).toEqual([1, 0]);
  });
});
