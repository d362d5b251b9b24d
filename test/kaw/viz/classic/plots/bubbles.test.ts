/*
 * Checks scatter and bubble plots: the ranges of their axes, the sizes of the markers with the
 * legend for them, and how colours, shapes and elements are assigned. Small tables are built by
 * the bubbles helper, drawn through drawPlot or as a whole chart, and then read back from scales,
 * paths and bound data. Axis tests compare the range of the data with the wider domain of the
 * scale. Size tests use a plot of 480 pixels, where the largest bubble is 60 wide.
 */
import { describe, expect, it } from 'vitest';
import Bubble from '../../../../../src/kaw/viz/classic/modules/manifests/xy/Bubble.ts';
import Scatter from '../../../../../src/kaw/viz/classic/modules/manifests/xy/Scatter.ts';
import NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import { createClassicChart } from '../../../../support/classicCharts.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot, markersOf } from '../../../../support/classicPlots.ts';

type Values = (number | null)[];
const SIZE = { width: 480, height: 480 };
/** A bubble for each x, all at a y of 1 unless it is given. */
const bubbles = (x: Values, { y = x.map(() => 1), w, h }: { y?: Values; w?: Values; h?: Values }) =>
  crosstable(
    [{ land: x.map((_, index) => index) }],
    [{ x: [x] }, { y: [y] }, ...(w ? [{ w: [w] }] : []), ...(h ? [{ h: [h] }] : [])],
  );
const scatter = (x: Values, properties = {}) =>
  drawPlot(Scatter, { dataset: bubbles(x, {}), properties, size: SIZE });

/** By the x of each. */
function sizesOf(root: NodeSelection<any, any>): Record<number, [width: number, height: number]> {
  const entries = root
    .selectAll<SVGElement>('.v-datapoint')
    .nodes()
    .map((node) => {
      // A marker's path starts at minus its horizontal radius and goes on with an arc that names
      // both radii, so doubling these gives width and height. A shape whose path begins otherwise
      // would not match and would throw here.
      const [, x, y] = /^M-([\d.]+),0A[\d.]+,([\d.]+)/.exec(node.getAttribute('d')!)!;
      return [NodeSelection.of(node).datum<{ x: number }>()!.x, [2 * Number(x), 2 * Number(y)]];
    });
  return Object.fromEntries(entries);
}

describe('the axes of bubbles', () => {
  it.each(['scatter', 'bubble'])('are named where both show values: %s', (type) => {
    const { svg } = createClassicChart({
      type,
      dataset: crosstable(
        [{ year: [2010, 2011] }],
        [...[{ Drought: [[20000, 57]] }, { Flood: [[8356, 6163]] }, { Storm: [[1, 2]] }]],
      ),
      size: [343, 200],
    });
    // The third measure, Storm, sets the size in a bubble chart and must not turn up as an axis
    // title.
    const titles = ['x', 'y'].map((axis) => svg.querySelector(`.v-m-${axis}Axis .v-title`));
    expect(titles.map((title) => title?.textContent)).toEqual(['Drought', 'Flood']);
  });

  // Each case gives the range of the data, then the domain of the scale. The values 10 and 50
  // become 0 to 50 with zero included, and 0 to 60 with the margin. A wished 20 to 80 widens the
  // domain to 90 but does not take zero away, and a minimum above the maximum is ignored. On a
  // logarithmic axis zero has no place, so the data starts at 2 and the domain at 1.
  it.each<[string, Values, object, object, number[]]>([
    ['have zero and a margin', [10, 50], {}, { min: 0, max: 50 }, [0, 60]],
    ['also of negative values', [-50, -10], {}, { min: -50, max: 0 }, [-60, 0]],
    ['are free without points', [null], {}, { min: 0, max: 0 }, [0, 1]],
    ['follow wishes', [1, 2], { maxPriValue: 80, minPriValue: 20 }, { min: 0, max: 2 }, [0, 90]],
    [
      'but no impossible ones',
      [1, 2],
      { maxPriValue: 2, minPriValue: 9 },
      { min: 0, max: 2 },
      [0, 2.5],
    ],
    ['have powers of ten', [2, 0, 500], { xScaleType: 'log' }, { min: 2, max: 500 }, [1, 1000]],
  ])('%s', (_, x, properties, range, domain) => {
    const { plot } = scatter(x, properties);
    expect([plot.valueAxis1DataRange(), plot.primaryScale().domain()]).toEqual([range, domain]);
  });

  it('tell each power of ten where there is room for short numbers only', () => {
    const { svg } = createClassicChart({
      type: 'scatter',
      dataset: crosstable(
        [{ magnitude: [0, 5, 9] }],
        [{ stars: [[4, 1602, 121000]] }, { brightness: [[0, 5, 9]] }],
      ),
      options: { plotArea: { xScaleType: 'log' } },
      size: [400, 300],
    });
    const labels = [...svg.querySelectorAll('.v-m-xAxis .v-body text')];
    // The values from 4 to 121000 lie between the powers 1 and 1M, and all seven powers are
    // labelled although the chart is narrow.
    expect(labels.map(({ textContent }) => textContent)).toEqual([
      '1',
      '10',
      '100',
      '1k',
      '10k',
      '100k',
      '1M',
    ]);
  });

  it('stay where the user has fixed them, and show only what lies there', () => {
    const { plot, root } = scatter([10, 50]);

    plot.valueAxis1DataRange({ min: 5, max: 20, from: 'axis' });
    plot(root);
    // 15 units on 480 pixels make 32 a unit, so x 10 is at 160. The point at 50 is outside the
    // fixed range and gets no marker.
    expect([plot.primaryScale().domain(), markersOf(root)[0][0]]).toEqual([[5, 20], 160]);
    expect(markersOf(root)).toHaveLength(1);
    // Null drops the fixed range, and the domain follows the data again without a new drawing.
    plot.valueAxis1DataRange(null);
    expect(plot.primaryScale().domain()).toEqual([0, 60]);
  });

  it('can have times, whose ticks the user can choose', () => {
    const day = (date: number) => new Date(2024, 0, date).getTime();
    const { plot, root } = scatter([day(3), day(9)], { timeBased: true });
    const ticks = [{ value: day(1) }, { value: day(31) }];

    const [first, last] = plot.primaryScale().domain();
    // Unlike plain numbers, times are not drawn from zero: the domain stays within a few days of
    // the data.
    expect([first <= day(3), first > day(1), last >= day(9), last < day(12)]).not.toContain(false);
    expect(root.select('.v-datapoint').datum()).toMatchObject({ timeMeasure: 0 });
    // The ticks come along with the range, so dropping the range has to drop them too.
    plot.valueAxis1DataRange({ min: day(1), max: day(31), ticks, from: 'axis' });
    expect(plot.primaryScale().userTicks).toEqual(ticks);
    plot.valueAxis1DataRange(null);
    expect(plot.primaryScale().userTicks).toBeUndefined();
  });
});

describe('the size of bubbles', () => {
  // The area follows the value, so the width goes with the square root: 25 of 100 gives 60 * 0.5 =
  // 30. A negative value counts by its amount, so -1 gives 6. Very small values and nulls are held
  // at 4. With a smallest size of 10, the root covers only the rest: 10 + 50 * 0.5 = 35.
  it.each<[string, { w?: Values }, Record<string, unknown>, object]>([
    [
      'follows a measure by its area',
      { w: [25, -1, 0.1, 100, null] },
      {},
      { 1: 30, 2: 6, 3: 4, 4: 60, 5: 4 },
    ],
    [
      'can start from a smallest one',
      { w: [0, 25, 100] },
      { minMarkerSize: 10 },
      { 1: 10, 2: 35, 3: 60 },
    ],
    [
      'which is no larger than the largest',
      { w: [0, 100] },
      { minMarkerSize: 80 },
      { 1: 60, 2: 60 },
    ],
    ['can have bounds', { w: [25, 150] }, { maxBubbleWidth: 100 }, { 1: 30, 2: 60 }],
    ['is one for all without a measure', {}, { markerSize: 20 }, { 1: 20, 2: 20 }],
    ['also for equal values', { w: [7, 7] }, {}, { 1: 10, 2: 10 }],
    [
      'drops negative ones on demand',
      { w: [-4, 4, 16] },
      { showNegativeValues: false },
      { 2: 30, 3: 60 },
    ],
  ])('%s', (_, measures, properties, sizes) => {
    // The x values count from 1 and serve as keys for the expected sizes, so a dropped bubble
    // shows as an absent key.
    const dataset = bubbles(
      (measures.w ?? [1, 1]).map((_value, index) => index + 1),
      measures,
    );
    const { root } = drawPlot(Bubble, { dataset, properties, size: SIZE });
    const widths = Object.entries(sizesOf(root)).map(([x, [width, height]]) => {
      // Without a measure of its own the height follows the width.
      expect(height).toBe(width);
      return [x, width];
    });
    expect(Object.fromEntries(widths)).toEqual(sizes);
  });

  it('can have a measure for the height alone', () => {
    const dataset = bubbles([1, 2], { w: [25, 100], h: [9, 1] });
    const { root } = drawPlot(Bubble, { dataset, size: { width: 480, height: 240 } });
    // The height has its own scale: in a plot 240 high the largest is 30, and 1 of 9 gives a third
    // of that. The widths stay as they are without it.
    expect(sizesOf(root)).toEqual({ 1: [30, 30], 2: [60, 10] });
  });

  // The legend lists sizes from the largest down. Three different values give both ends and their
  // middle, (7 + 3) / 2 = 5, which need not occur in the data. 3 and -3 are the same size and make
  // one entry, and without a measure there is none.
  it.each([
    [undefined, []],
    [[3, -3], [3]],
    [
      [3, 7],
      [7, 3],
    ],
    [
      [3, 4, 7],
      [7, 5, 3],
    ],
  ])('of %j is explained by %j', (w, data) => {
    const dataset = bubbles(
      (w ?? [1]).map((_value, index) => index),
      { w },
    );
    const { plot } = drawPlot(Bubble, { dataset, size: SIZE });
    expect(plot.sizeLegend()).toMatchObject({ data, ...(w && { title: 'w' }) });
  });
});

describe('scattered markers', () => {
  it('have colours by the name of a member, and shapes by the second dimension', () => {
    const values = [
      [1, 2, 3],
      [4, 5, 6],
    ];
    const { root } = drawPlot(Scatter, {
      dataset: crosstable(
        [{ land: ['DE', 'FR', 'DE'] }, { year: [1, 2] }],
        [{ x: values }, { y: values }],
      ),
      properties: { colorPalette: ['#ff0000', '#00ff00'], shapePalette: ['circle', 'square'] },
    });
    const looks = root
      .selectAll<SVGElement>('.v-datapoint')
      .nodes()
      .map((node) => {
        const point = NodeSelection.of(node).datum<{ x: number; shapeValue: string }>()!;
        return [point.x, node.getAttribute('fill'), point.shapeValue];
      });
    // The first and third column are both DE and share a colour, so it goes by name and not by
    // position. The rows of the second year change only the shape.
    expect(looks).toEqual([
      [1, '#ff0000', 'circle'],
      [2, '#00ff00', 'circle'],
      [3, '#ff0000', 'circle'],
      [4, '#ff0000', 'square'],
      [5, '#00ff00', 'square'],
      [6, '#ff0000', 'square'],
    ]);
  });

  it('keep their elements as long as they stand for the same', () => {
    const { root, update, count } = scatter([1, 2, 3]);
    const nodes = () => root.selectAll('.v-marker').nodes();
    const before = nodes();

    update(bubbles([null, 5, 6], {}));
    // The points have new x values but the same lands, so the second and third keep their
    // elements. The null removes only the first.
    expect(nodes()).toEqual(before.slice(1));
    expect(count()).toBe(2);
  });
});
