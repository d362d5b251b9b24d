/*
 * Checks what data labels say and where they stand. The first table tests the text alone, without
 * any chart. Most other tests draw a plot, attach labels with `labelPlot` and read them back
 * through `labelsOf` as text, x and y; a few build a whole chart, because there the labels must
 * also get along with the axes. Labels are placed against the marks already drawn, so a test that
 * changes the range redraws the plot before it attaches them. In the SVG y grows downwards, so a
 * smaller y means higher up.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import labelText from '../../../../../src/kaw/viz/classic/modules/datalabel/labelText.ts';
import type { DataLabelSettings } from '../../../../../src/kaw/viz/classic/modules/datalabel/types.ts';
import Bar from '../../../../../src/kaw/viz/classic/modules/manifests/xy/Bar.ts';
import Combination from '../../../../../src/kaw/viz/classic/modules/manifests/xy/Combination.ts';
import Line from '../../../../../src/kaw/viz/classic/modules/manifests/xy/Line.ts';
import VerticalBar from '../../../../../src/kaw/viz/classic/modules/manifests/xy/VerticalBar.ts';
import NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import DataGraphics from '../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { drawnTexts, textFaults } from '../../../../support/chartTexts.ts';
import { createClassicChart } from '../../../../support/classicCharts.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { drawPlot, labelPlot, labelsOf } from '../../../../support/classicPlots.ts';

const LAND = { land: ['DE', 'FR', 'IT', 'ES'] };
/**
 * Cuts the countries to the number of values, so that no category is left without one. There are
 * names for four values at most.
 */
const sales = (values: (number | null)[]) =>
  crosstable([{ land: LAND.land.slice(0, values.length) }], [{ sales: [values] }]);
const SIZE = { width: 400, height: 400 };
/** The options of a chart that stands still. */
const LABELLED = {
  plotArea: { animation: { dataLoading: false } },
  dataLabel: { visible: true },
};

describe('the text of a data label', () => {
  const at = (mg: number, mi: number) => ({ path: { mg, mi } });
  // Looked up as `patterns[mg][mi]`. An `mi` past the end takes the last pattern of its group, so
  // `mi` 3 in group 0 gives '0.00'; a group that is not there, such as 2, leaves the number
  // without a pattern.
  const patterns = [['0.0', '0.00'], ['0.000']];
  const bubble = { val: [1, 2, 3], ctx: [at(0, 0), at(1, 0), at(2, 0)] };

  // A few rows guard against traps of plain conversion: 0.1 + 0.2 is 0.30000000000000004 in
  // floating point and must read 0.3, and a blank string would turn into 0, which `showZero` must
  // not bring to light. A bubble takes the second of its three values together with that value's
  // own pattern, hence 2.000, while a Mekko takes the first of its two. Of the custom labels, a
  // string replaces the value, a link falls back to the value, and the other kind shows nothing.
  it.each<[string, object, Partial<DataLabelSettings>, string]>([
    ['the value', { val: 0.1 + 0.2, ctx: at(0, 0) }, {}, '0.3'],
    ['by the measure', { val: 1, ctx: at(1, 0) }, { formatString: patterns }, '1.000'],
    ['by the last pattern', { val: 1, ctx: at(0, 3) }, { formatString: patterns }, '1.00'],
    ['without pattern', { val: 1, ctx: at(2, 0) }, { formatString: patterns }, '1'],
    ['a share', { val: 0.125, ctx: at(0, 0) }, { isPercentMode: true }, '12.5%'],
    ['of several values', bubble, { isBubbleChart: true, formatString: patterns }, '2.000'],
    ['of two measures', { val: [5, 6], ctx: [at(0, 0), at(1, 0)] }, { isMekko: true }, '5'],
    ['zero', { val: 0 }, { showZero: true }, '0'],
    ['no zero', { val: 0 }, {}, ''],
    ['no value', { val: null }, { formatString: patterns }, ''],
    ['a blank', { val: ' ' }, { showZero: true }, ''],
    ['a custom text', { val: 1, info: { customlabel: { type: 'string', val: 'one' } } }, {}, 'one'],
    ['of a link', { val: 1, info: { customlabel: { type: 'url', val: 'a.b' } } }, {}, '1'],
    ['another kind', { val: 1, info: { customlabel: { type: 'image', val: 'a' } } }, {}, ''],
  ])('is %s', (_, datum, settings, text) => {
    expect(labelText(datum, settings as DataLabelSettings)).toBe(text);
  });
});

describe('data labels', () => {
  it('lie on bars that have room, else beyond their end, and always in the plot', () => {
    const { plot, root } = drawPlot(Bar, { dataset: sales([200, 2, -3, null]), size: SIZE });
    const [zero, end] = [0, 200].map((value): number => plot.primaryScale()(value));

    labelPlot(plot);
    const [wide, small, negative, ...rest] = labelsOf(root);
    // Four bars share a height of 400, so their middles lie at 50, 150, 250 and 350. The long bar
    // carries its label halfway between zero and its end, the short ones beyond their ends, to the
    // right for 2 and to the left for -3. The null value gets no label, so `rest` is empty.
    expect(wide).toEqual(['200', Math.round((zero + end) / 2), 50]);
    expect([small[1] > plot.primaryScale()(2), small[2]]).toEqual([true, 150]);
    expect([negative[1] < plot.primaryScale()(-3), negative[2]]).toEqual([true, 250]);
    expect(rest).toEqual([]);
  });

  it.each([
    ['inside', { automaticInOutside: false }, ['200']],
    ['outside', { position: 'outside', automaticInOutside: false }, ['2', '-5']],
    ['never outside', { outsideVisible: false }, ['200']],
    ['in stacks', { isStackMode: true, position: 'outside' }, ['200']],
    ['everywhere', { hideWhenOverlap: false, automaticInOutside: false }, ['200', '2', '-5']],
    ['not longer than their mark', { respectShapeWidth: true }, ['200']],
    ['not at all', { visible: false }, []],
  ])('show %s', (_, settings, texts) => {
    // the highest column ends at the edge, and only that one has room for a line
    const { plot, root } = drawPlot(VerticalBar, { dataset: sales([200, 2, -5]), size: SIZE });
    // 260 units on 400 pixels make about 1.5 pixels per unit. The column of 200 is some 308 high,
    // but those of 2 and -5 only about 3 and 8, too low for a line of text. As 200 is also the
    // maximum, nothing can stand beyond that column, which is why the outside cases lose its
    // label.
    plot.primaryDataRange({ min: -60, max: 200, from: 'axis' });
    plot(root);
    labelPlot(plot, settings);
    expect(labelsOf(root).map(([text]) => text)).toEqual(texts);
  });

  it('stand on the side of a marker where no other line is, and below for a negative value', () => {
    const dataset = crosstable(
      [{ land: ['DE', 'FR'] }, { year: [1, 2] }],
      [
        {
          sales: [
            [10, -10],
            [10.2, 10],
          ],
        },
      ],
    );
    const { plot, root } = drawPlot(Line, { dataset, size: SIZE });
    const heightOf = (value: number): number => plot.primaryScale()(value);

    labelPlot(plot);
    const sides = labelsOf(root).map(([text, , y]) => [text, y < heightOf(Number(text))]);
    // 10 and 10.2 almost touch in the first category, so the lower marker has its label below and
    // the upper one above. In the second category -10 goes below because it is negative, and 10
    // above.
    expect(sides).toEqual([
      ['10', false],
      ['-10', false],
      ['10.2', true],
      ['10', true],
    ]);
  });

  it('of the first and the last point move into the plot', () => {
    const { plot, root } = drawPlot(Line, {
      dataset: sales([1900, 1829, 1746, 1651]),
      size: { width: 100, height: 400 },
    });

    labelPlot(plot);
    // Four labels of four digits share a width of 100. None may be dropped, the outer two
    // included.
    expect(labelsOf(root).map(([text]) => text)).toEqual(['1900', '1829', '1746', '1651']);
  });

  it('of a narrow column leave the place beyond the marker of a line to its own', () => {
    const land = LAND.land.slice(0, 2);
    const dataset = crosstable([{ land }], [{ now: [[323, 281]], before: [[333, 261]] }]);
    const { plot, root } = drawPlot(Combination, { dataset, size: { width: 60, height: 400 } });

    labelPlot(plot);
    // Where the line's marker at 333 lies beyond the column of 323, the place above goes to the
    // line's label and the column has none. In the other category the column of 281 ends above the
    // marker at 261, and there the column's label is the one that stays.
    expect(labelsOf(root).map(([text]) => text)).toEqual(['281', '333']);
  });

  it('of a wide column stand above it where the marker of a line lies close to its middle', () => {
    const land = LAND.land.slice(0, 2);
    const dataset = crosstable([{ land }], [{ costs: [[541, 578]], income: [[230, 480]] }]);
    const { plot, root } = drawPlot(Combination, { dataset, size: { width: 400, height: 400 } });
    const endOf = (value: number): number => plot.primaryScale()(value);

    labelPlot(plot);
    const isAbove = labelsOf(root).map(([text, , y]) => [text, y < endOf(Number(text))]);
    // The middle of the column of 541 is near 270, close to the marker at 230, so its label moves
    // above the end. The middle of 578 is 289, far enough from the marker at 480 for the label to
    // stay inside.
    expect(isAbove).toEqual([
      ['541', true],
      ['578', false],
    ]);
  });

  it('of small slices stand apart, so that 4 and 1 are not read as 41', () => {
    const birds = [235, 152, 81, 45, 29, 15, 8, 4, 2, 1, 1, 1];
    const dataset = crosstable([{ species: birds.map((_, index) => index) }], [{ birds: [birds] }]);
    const { svg } = createClassicChart({
      type: 'donut',
      dataset,
      options: LABELLED,
    });
    const [four, one] = ['4', '1'].map(
      (text) => drawnTexts(svg, '.v-datalabel').find((label) => label.text === text)!,
    );

    // The slices of 4 and 1 take only about 2.5 and 0.6 degrees of the ring, so their labels come
    // close; more than 2 pixels must remain between the end of the one and the start of the other.
    expect(one.corners[0][0] - four.corners[1][0]).toBeGreaterThan(2);
  });

  it('of lying bars stand beside their names, where not all of these have room', () => {
    const visits = Array.from({ length: 20 }, (_, index) => 220 - 9 * index);
    const towns = visits.map((_, index) => `town ${index}`);
    const { svg } = createClassicChart({
      type: 'bar',
      dataset: crosstable([{ towns }], [{ visits: [[60, ...visits.slice(1)]] }]),
      options: LABELLED,
      size: [340, 240],
    });
    const textsIn = (selector: string) => drawnTexts(svg, selector).map(({ text }) => text);

    // 20 bars on a height of 240 have at most 12 pixels apiece, so only every second name is
    // shown. The values have to pick the same rows: 202 is 220 - 9 * 2 and belongs to town 2, then
    // 184 to town 4 and 166 to town 6.
    expect(textsIn('.v-m-yAxis').slice(0, 4)).toEqual(['town 0', 'town 2', 'town 4', 'town 6']);
    expect(textsIn('.v-datalabel').slice(0, 3)).toEqual(['202', '184', '166']);
  });

  it('of a radar leave out those that would lie on the texts of its axes', () => {
    const stock = [3900, 3720, 4105, 2480, 2395, 3870];
    const { svg } = createClassicChart({
      type: 'radar',
      dataset: crosstable([{ month: stock.map((_, index) => `m${index}`) }], [{ stock: [stock] }]),
      options: LABELLED,
      size: [340, 260],
    });

    // The highest value must keep its label, so that leaving out all labels would not pass as a
    // solution.
    expect(drawnTexts(svg, '.v-datalabel').map(({ text }) => text)).toContain('4105');
    expect(textFaults(svg, [340, 260])).toEqual([]);
  });

  it('stay with the visible part of a bar, and leave out a bar that does not show', () => {
    const { plot, root } = drawPlot(Bar, { dataset: sales([30, 10]), size: SIZE });
    plot.primaryDataRange({ min: 20, max: 40, from: 'axis' });
    plot(root);
    labelPlot(plot);
    // From 20 to 40 one unit takes 20 pixels. The bar of 30 shows from 0 to 200 and has its label
    // at 100, the middle of the visible part and not of the whole bar. The bar of 10 ends before
    // the axis begins.
    expect(labelsOf(root)).toEqual([['30', 100, 100]]);
  });

  it('run upwards where that makes room for more of them', () => {
    const { plot, root } = drawPlot(VerticalBar, {
      dataset: sales([123456, 123457, 123458]),
      size: { width: 90, height: 300 },
    });
    labelPlot(plot);
    const turned = root.selectAll('.v-datalabel text').nodes();
    expect(turned.map((text) => /^rotate\(270/.test(text.getAttribute('transform')!))).toEqual([
      true,
      true,
      true,
    ]);
    // Three columns of 30 pixels are too narrow for six digits side by side. The turned labels
    // stay centred on their columns, at 15, 45 and 75.
    expect(labelsOf(root).map(([, x]) => x)).toEqual([15, 45, 75]);
  });

  it('give way to earlier ones, but not while fingers zoom the plot', () => {
    const { plot, root } = drawPlot(Bar, {
      dataset: sales([0, 0, 0, 0]),
      size: { width: 200, height: 32 },
    });
    const label = labelPlot(plot);
    const heard = vi.fn();
    label.dispatch().on('initialized', heard);

    // a line is higher than a bar, and only two lie within the plot
    expect(labelsOf(root)).toHaveLength(1);
    // Four bars on a height of 32 are 8 pixels high, so neighbouring labels overlap. With `pinch`
    // as the source the overlap is accepted, and the next plain call thins the labels out again.
    // The listener was added after the first labels, so it hears just these two calls.
    label.showLabel({ eventSource: 'pinch' });
    expect(labelsOf(root)).toHaveLength(2);
    label.showLabel();
    expect(labelsOf(root)).toHaveLength(1);
    expect(heard).toHaveBeenCalledTimes(2);
  });

  it('stand out against their mark, unless somebody has chosen their colour', () => {
    const { plot, root } = drawPlot(Bar, {
      dataset: sales([2, 1]),
      properties: { colorPalette: ['#000066'] },
    });
    const label = labelPlot(plot);
    expect(root.select('.v-datalabel text').attr('fill')).toBe('#ffffff');
    label.destroy();
    expect(labelsOf(root)).toEqual([]);
  });

  describe('of a plot that moves', () => {
    afterEach(() => {
      NodeSelection.of(document.documentElement).interrupt();
      vi.useRealTimers();
    });

    it('go when it starts, and come back when it ends', () => {
      vi.useFakeTimers();
      const { plot, root, update } = drawPlot(Bar, { dataset: sales([2, 1]) });
      const label = labelPlot(plot);

      plot.properties({ animation: { dataUpdating: true } });
      // The first drawing stands still; only this update moves. While it runs, even an explicit
      // `label()` must draw nothing, and after it the labels show the new values.
      update(sales([3, 4]));
      // a container does this after each drawing
      label();
      expect(labelsOf(root)).toEqual([]);
      vi.advanceTimersByTime(1100);
      label();
      expect(labelsOf(root).map(([text]) => text)).toEqual(['3', '4']);
    });
  });

  it('move with the sector that they label', () => {
    const root = NodeSelection.of(document.createElementNS('http://www.w3.org/2000/svg', 'svg'));
    document.getElementById('content')!.append(root.node()!);
    root.append('rect', { class: 'v-bound', width: 200, height: 200 });
    const pie = root
      .append('g', { class: 'v-datashapesgroup' })
      .append('g', { transform: 'translate(100,100)' });
    const data = [70, 0.1, 30].map((val) => ({ val, decoras: [] as Element[] }));
    const sectors = pie.selectAll('path').join('path', data, { class: 'v-datapoint' });
    let startAngle = 0;
    // The sectors follow one another clockwise from the top. 70 covers 0 to 252 degrees, so its
    // middle at 126 lies right of and below the centre at 100, 100; the middle of 30, near 306
    // degrees, lies left of and above it.
    sectors.each(({ val }, _index, _group, node) => {
      const endAngle = startAngle + (val / 100) * 2 * Math.PI;
      DataGraphics.setData(node, { startAngle, endAngle, innerRadius: 0, outerRadius: 80 });
      startAngle = endAngle;
    });

    // A function with nothing but `parent` serves as the plot: the labels find the sectors below
    // `root` and the angles stored on their nodes.
    const label = labelPlot(
      Object.assign(() => {}, { parent: () => root }),
      {
        paintingMode: 'polarCoordinate',
        isDonut: true,
      },
    );
    const [large, , small] = labelsOf(root);
    expect([large[0], large[1] > 100, large[2] > 100]).toEqual(['70', true, true]);
    expect([small[0], small[1] < 100, small[2] < 100]).toEqual(['30', true, true]);
    expect(root.node()!.lastElementChild!.getAttribute('class')).toBe('v-m-datalabel');
    // Each datum lists the label elements that belong to its sector. Showing the labels once more
    // and destroying them must leave these lists empty, or a sector would hold on to labels that
    // are gone.
    expect(data.map(({ decoras }) => decoras[0]?.textContent)).toEqual(['70', '0.1', '30']);
    label.showLabel();
    label.destroy();
    expect(data.map(({ decoras }) => decoras)).toEqual([[], [], []]);
  });
});
