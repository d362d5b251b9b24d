/*
 * Draws charts with legends and checks which items appear, where they lie and how they follow
 * changes. Most tests go through `request`, which turns a list of names into rows and bindings,
 * and then compare the drawn texts with those names. Two sizes recur, a small card where items
 * must be cut or left out and a wide chart with more room. The grid, the placing of several
 * legends and the grouping of a combination are also tested on their own, with sizes or shapes set
 * by hand.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import type ColorLegend from '../../../../../../src/kaw/viz/chart/components/legend/ColorLegend.ts';
import CombinationLegend from '../../../../../../src/kaw/viz/chart/components/legend/CombinationLegend.ts';
import fullLabelGrid from '../../../../../../src/kaw/viz/chart/components/legend/color/fullLabelGrid.ts';
import LegendGroup from '../../../../../../src/kaw/viz/chart/components/legend/LegendGroup.ts';
import LegendLayout from '../../../../../../src/kaw/viz/chart/layout/LegendLayout.ts';
import EnvManager from '../../../../../../src/kaw/viz/framework/env/EnvManager.ts';
import { type ChartRequest, createChart, dataOf, textsOf } from '../../../../../support/charts.ts';
import { drawnTexts, inChart, textFaults } from '../../../../../support/chartTexts.ts';

type Size = [number, number];

const CARD: Size = [320, 180];
const WIDE: Size = [800, 500];
const LONG = [
  'United Kingdom of Great Britain and Northern Ireland and the isles',
  'Germany',
  'Spain',
];
const numbered = (count: number) => Array.from({ length: count }, (_, index) => `S${index + 1}`);

/**
 * Builds one series per name, with sales of 1, 2, 3 and so on so that no two series are equal. A
 * pie has no category axis and gets a single quarter, so each name is one sector. The chart title
 * is hidden to leave its room to plot and legend, unless `properties` sets `title` again.
 */
function request(names: string[], properties = {}, size = WIDE, type = 'column'): ChartRequest {
  return {
    type,
    size,
    rows: names.flatMap((Region, index) =>
      (type === 'pie' ? ['Q1'] : ['Q1', 'Q2']).map((Quarter) => ({
        Region,
        Quarter,
        Sales: index + 1,
      })),
    ),
    bindings:
      type === 'pie'
        ? { color: ['Region'], size: ['Sales'] }
        : { categoryAxis: ['Quarter'], color: ['Region'], valueAxis: ['Sales'] },
    properties: { title: { visible: false }, ...properties },
  };
}

const draw = (...args: Parameters<typeof request>) => createChart(request(...args));
const labels = (root: Element) => textsOf(root, '.v-legend-item');
const attributes = (root: Element, selector: string, name: string) =>
  Array.from(root.querySelectorAll(selector), (node) => node.getAttribute(name));
/**
 * A data point style with one rule, which matches the marks of the second quarter and is listed as
 * 'Plan'.
 */
const rule = (properties: object) => ({
  dataPointStyle: { rules: [{ dataContext: { Quarter: 'Q2' }, properties, displayName: 'Plan' }] },
});

describe('the items', () => {
  // Two regions and two countries could be paired in four ways, but the rows hold two of the
  // pairs.
  it('of a scatter plot are the regions with their own countries, and none with those of others', () => {
    const { svg } = createChart({
      type: 'scatter',
      size: WIDE,
      rows: [
        { Region: 'Asia', Country: 'Nepal', Income: 2, Health: 71 },
        { Region: 'Europe', Country: 'Malta', Income: 30, Health: 82 },
      ],
      bindings: {
        color: ['Region'],
        shape: ['Country'],
        valueAxis: ['Income'],
        valueAxis2: ['Health'],
      },
    });

    expect(labels(svg)).toEqual(['Asia / Nepal', 'Europe / Malta']);
  });

  it.each(['column', 'stacked_bar', 'line', 'pie'])(
    'have the colours of the marks of a %s',
    (type) => {
      // These names break careless code: '<b>&' would vanish or change if it were set as markup,
      // and '__proto__' is no ordinary key of a plain object.
      const names = ['North', '<b>&', '__proto__'];
      const { svg } = draw(names, {}, WIDE, type);
      const ofMarks = names.map((name) => {
        const marks = [...svg.querySelectorAll('.v-datapoint')];
        // Marks are found through the row bound to them, not by their position, so the comparison
        // does not rely on drawing order.
        const own = marks.find((mark) => Reflect.get(mark, '__data__').Region === name);
        return own?.firstElementChild?.getAttribute('fill');
      });

      expect(labels(svg)).toEqual(names);
      expect(attributes(svg, '.v-legend-marker', 'fill')).toEqual(ofMarks);
      // Three different colours are required, as equal lists alone would also pass if all items
      // shared one colour.
      expect(new Set(ofMarks).size).toBe(3);
    },
  );

  // With 'override' the rules take the place of the series, and the rest is summed up as 'Others'.
  // With 'update' the series keep their own colours, so they are listed after the rule, set off by
  // split lines, and 'Others' is not listed.
  it.each([
    ['override', ['Plan', 'Others'], false],
    ['update', ['Plan', 'S1', 'S2'], true],
  ])('list rules in the mode %s', (dataPointStyleMode, expected, isSplit) => {
    const { dataPointStyle } = rule({ color: '#ff0000' });
    const others = { properties: { color: '#00ff00' }, displayName: 'Others' };
    const plotArea = { dataPointStyleMode, dataPointStyle: { ...dataPointStyle, others } };
    const { svg } = draw(numbered(2), { plotArea });

    expect(labels(svg)).toEqual(expected);
    expect(attributes(svg, '.v-legend-marker', 'fill')[0]).toBe('#ff0000');
    expect(Boolean(svg.querySelector('.v-split-lines'))).toBe(isSplit);
  });

  // The same SVG is read after each step, so the chart must redraw in place. The new data arrives
  // as b, a and keeps that order until a comparator is set; the comparator receives arrays, hence
  // `a[0]`.
  it('follow new data and settings, and leave their room to the plot when hidden', () => {
    const { svg, chart } = draw(numbered(3));
    const plotWidth = () => Number(attributes(svg, '.v-plot-bound', 'width')[0]);

    chart.update(dataOf(request(['b', 'a'])));
    expect(labels(svg)).toEqual(['b', 'a']);
    chart.properties({ legend: { order: (a: string[], b: string[]) => a[0].localeCompare(b[0]) } });
    expect(labels(svg)).toEqual(['a', 'b']);

    const before = plotWidth();
    chart.properties({ legend: { visible: false } });
    expect(svg.querySelector('.v-content')).toBeNull();
    expect(plotWidth()).toBeGreaterThan(before);
  });

  // S1 keeps the default style and S2 gets its own, so both must be carried from the plot into the
  // legend.
  it('of lines show the line as it is drawn', () => {
    const seriesStyle = {
      rules: [
        {
          dataContext: { Region: 'S2' },
          properties: { line: { color: '#ff0000', width: 3, type: 'dot' } },
        },
      ],
    };
    const { svg } = draw(numbered(2), { plotArea: { seriesStyle } }, WIDE, 'line');

    for (const name of ['stroke', 'stroke-width', 'stroke-dasharray']) {
      expect(attributes(svg, '.v-legend-line', name)).toEqual(
        attributes(svg, '.v-lines path', name),
      );
    }
    // Makes sure the rule took effect at all; two lists of nulls would be equal as well.
    expect(attributes(svg, '.v-legend-line', 'stroke-dasharray')).toEqual([null, '0,6']);
  });

  // A and C are bars and B is a line, so grouping moves C ahead of B. The rows have no such
  // columns, as the items need just the measure names.
  it.each([
    [true, ['A', 'C', 'B']],
    [false, ['A', 'B', 'C']],
  ])('of a combination, grouped by shape: %j', (groupByShape, expected) => {
    const { view } = createChart({
      ...request(['a']),
      bindings: { categoryAxis: ['Quarter'], color: ['measureNames'], valueAxis: ['A', 'B', 'C'] },
    });
    const marks = view.runtime().markManager();
    // The legend is built by hand on the runtime of a drawn chart, which supplies the mark
    // manager. Mode and shapes are set on that manager before the legend is measured and its items
    // are read.
    const legend = new CombinationLegend(view.runtime(), { name: 'legend' }).setData(
      view.getData()!,
    );

    marks.setMode('combination');
    marks.setSeriesShape([['bar', 'line', 'bar']]);
    legend._properties.add({ groupByShape });
    legend.getPreferredSize({ width: 200, height: 200 });
    const { items } = legend._getContentDomain({ width: 200, height: 200 });
    expect(items.map(({ text }) => text)).toEqual(expected);
  });
});

describe('the layout', () => {
  // Each case runs in both sizes and as pie and line. At least one item must be shown, and the
  // overflow sign must appear exactly when some are missing.
  it.each<[string, string[], object]>([
    ['one item', ['North'], {}],
    ['long labels', LONG, {}],
    ['many items', numbered(60), {}],
    ['equal widths', [...LONG, ...numbered(20)], { legend: { showFullLabel: false } }],
    ['a title', LONG, { legend: { title: { visible: true, text: LONG[0] + LONG[0] } } }],
    ['a single row', LONG, { legendGroup: { layout: { position: 'top', height: 20 } } }],
    ['wrapping', LONG, { legendGroup: { linesOfWrap: 3, layout: { position: 'left' } } }],
  ])('keeps the texts apart and inside with %s', (_, names, properties) => {
    for (const size of [CARD, WIDE]) {
      for (const type of ['pie', 'line']) {
        const { svg } = draw(names, properties, size, type);
        const shown = labels(svg).length;

        expect(textFaults(svg, size)).toEqual([]);
        expect(shown).toBeGreaterThan(0);
        expect(Boolean(svg.querySelector('.v-legend-overflow'))).toBe(shown < names.length);
      }
    }
  });

  // 3 and '3' are taken as limits. 3.5, '03' and 0 are ignored, not rounded or read as none, so
  // all six items stay.
  it.each([
    [3, 3],
    ['3', 3],
    [3.5, 6],
    ['03', 6],
    [0, 6],
  ])('with a limit of %j shows %i items', (maxNumOfItems, count) => {
    for (const size of [CARD, WIDE]) {
      const { svg } = draw(numbered(6), { legend: { maxNumOfItems } }, size);
      expect(labels(svg)).toEqual(numbered(count));
      expect(Boolean(svg.querySelector('.v-legend-overflow'))).toBe(count < 6);
    }
  });

  // Twelve items do not fit the card at the usual line distance, yet dropping one would leave a
  // sector unnamed.
  it('moves lines closer before a sector has no name', () => {
    const { svg } = draw(numbered(12), {}, CARD, 'pie');
    expect([labels(svg), textFaults(svg, CARD)]).toEqual([numbered(12), []]);
  });

  // The widths from 300 to 390 let the edge fall at different points within an item. The labels
  // shown must be the first names without a gap, so an item whose text was dropped or cut does not
  // pass.
  it('has no marker without its label in a single row', () => {
    const names = numbered(12).map((name) => `Series ${name}`);

    for (let width = 300; width < 400; width += 10) {
      const { svg } = draw(names, { legendGroup: { layout: { position: 'top', height: 20 } } }, [
        width,
        260,
      ]);
      expect(labels(svg)).toEqual(names.slice(0, labels(svg).length));
    }
  });

  // The layout may depend on the size alone. Going to the wide size and back would reveal a first
  // drawing that was measured differently from later ones.
  it.each(['left', 'right'])(
    'at the %s gives the first picture the layout of later ones',
    (position) => {
      const properties = {
        legendGroup: { layout: { position } },
        legend: { title: { visible: true } },
      };
      const { chart, svg } = draw(['North', 'South'], properties, CARD, '100_stacked_bar');
      const first = drawnTexts(svg);

      expect(textFaults(svg, CARD)).toEqual([]);
      chart.size({ width: WIDE[0], height: WIDE[1] });
      chart.size({ width: CARD[0], height: CARD[1] });
      expect(drawnTexts(svg)).toEqual(first);
    },
  );

  // The row reaches from the left edge of the first marker, 5 before its middle, to the right end
  // of the last text. Its middle must be at half of 320; a precision of -0.5 allows about 1.6
  // either way.
  it('centres a row', () => {
    const { svg } = draw(numbered(3), { legendGroup: { layout: { alignment: 'center' } } }, CARD);
    const [left] = inChart(svg.querySelector('.v-legend-marker')!, [-5, 0]);
    const [right] = drawnTexts(svg, '.v-legend-item').at(-1)!.corners[1];

    expect((left + right) / 2).toBeCloseTo(160, -0.5);
  });

  // Each size is a pair that `it.each` spreads into two arguments, and the rest parameter collects
  // it again.
  it.each([CARD, WIDE])('mirrors its items from right to left in %i × %i', (...size) => {
    // The direction is replaced on the prototype before drawing, so that managers created by the
    // chart see it. The restore is registered at once and also runs when a check fails; otherwise
    // later tests would be mirrored too.
    vi.spyOn(EnvManager.prototype, 'isRTL').mockReturnValue(true);
    vi.spyOn(EnvManager.prototype, 'textAnchor').mockReturnValue('start');
    onTestFinished(() => void vi.restoreAllMocks());
    const { svg } = draw(['North', 'South-West'], {}, size, 'pie');
    const markers = [...svg.querySelectorAll('.v-legend-marker')].map(
      (node) => inChart(node, [0, 0])[0],
    );

    expect(labels(svg)).toEqual(['North', 'South-West']);
    expect(textFaults(svg, size)).toEqual([]);
    // The first marker must be within 40 of the right edge and not left of the second. Each text
    // then ends 11 before the middle of its marker.
    expect(markers[0]).toBeGreaterThanOrEqual(Math.max(markers[1], size[0] - 40));
    drawnTexts(svg, '.v-legend-item').forEach(({ corners }, index) => {
      expect(markers[index] - corners[1][0]).toBeCloseTo(11, 0);
    });
  });

  // Filled row by row, three columns hold 50 and 80, 60 and 90, and 70. Their widths 80 + 90 + 70
  // with 3 × 20 for the markers and gaps make exactly 300. Four columns would need 380, and two
  // would show four labels at most.
  it('chooses the grid that shows the most whole labels', () => {
    const room = { width: 300, maxRowCount: 2, miscWidth: 20, hasMore: false };
    expect(fullLabelGrid([50, 60, 70, 80, 90], room)).toMatchObject({
      columnCount: 3,
      rowCount: 2,
      labelWidths: [80, 90, 70],
    });
  });

  // Whole labels take 170 each, so one column would show 3 of the 14. Three columns of 300 / 3 -
  // 20 = 80 show 9. Two labels fit below each other, so there cutting gains nothing and they stay
  // whole.
  it('cuts labels where that shows more of them', () => {
    const room = { width: 300, maxRowCount: 3, miscWidth: 20, hasMore: false };
    expect(fullLabelGrid(Array(14).fill(150), room)).toMatchObject({
      columnCount: 3,
      labelWidths: [80, 80, 80],
    });
    expect(fullLabelGrid([150, 150], room)).toMatchObject({ columnCount: 1, labelWidths: [150] });
  });

  // Legends are placed in order with 12 between them. After one of 200 the next starts at 212 and
  // gets the remaining 88; after one of 300 nothing is left. A least height of 41 exceeds the 40
  // available, so neither gets a width.
  it.each([
    ['all that fit', [100, 150], 20, [0, 100, 112, 150]],
    ['the second in what is left', [200, 150], 20, [0, 200, 212, 88]],
    ['none behind one that takes all', [300, 150], 20, [0, 300, 312, 0]],
    ['none that is too high', [100, 150], 41, [0, 0, 0, 0]],
  ])('of several legends places %s', (_, widths, minHeight, expected) => {
    const layout = new LegendLayout();
    const limits = widths.map((maxWidth) => ({ minWidth: 50, maxWidth, minHeight, maxHeight: 40 }));
    // The prototype serves as the module, so no legend has to be built. Both maps must use the
    // same keys, as the preferred sizes are looked up for the children by name.
    const child = { module: LegendGroup.prototype, option: {} };

    layout.config.set({
      totalWidth: 300,
      totalHeight: 40,
      position: 'bottom',
      legendPreferSizes: new Map(limits.map((own, index) => [`l${index}`, own])),
    });
    const result = layout.layout(new Map(limits.map((_own, index) => [`l${index}`, child])));
    expect(Object.values(result).flatMap(({ x, width }) => [x, width])).toEqual(expected);
  });
});

describe('the legend', () => {
  // With one measure its name adds nothing, so the title is the region alone; with two, the
  // measures are named as well. A text of null means the title is derived, and any given text
  // replaces it.
  it.each([
    [['Sales'], null, 'Region'],
    [['Sales', 'Cost'], null, 'Region / All Measures'],
    [['Sales'], 'Own', 'Own'],
  ])('of the measures %j with the text %j has the title %j', (valueAxis, text, expected) => {
    const { svg } = createChart({
      ...request(['a'], { legend: { title: { visible: true, text } } }),
      bindings: { categoryAxis: ['Quarter'], color: ['Region', 'measureNames'], valueAxis },
    });
    expect(svg.querySelector('.viz-legend-title')?.textContent).toBe(expected);
  });

  // The distance is far more than the list needs. Even after a second call the last item must be
  // drawn and lie near the bottom of the 500 high chart, not be scrolled out of view.
  it('scrolls to its last item, drawing them page by page', () => {
    const { svg, view } = draw(numbered(100), { legend: { isScrollable: true } }, WIDE, 'pie');
    const legend = view.getChild<ColorLegend>('legendGroup.legend')!.module;

    expect(labels(svg).length).toBeLessThan(100);
    legend.scroll(10_000);
    legend.scroll(10_000);
    const last = drawnTexts(svg, '.v-legend-item').at(-1)!;
    expect(last.text).toBe('S100');
    expect(last.centre[1]).toBeGreaterThan(455);
    expect(last.centre[1]).toBeLessThan(475);
  });

  // The element is not part of the document, and the chart was first drawn with its own legend.
  // The change must therefore both remove the old items and fill the new element, whose height is
  // set to fit them.
  it('is drawn into a separate element, and then not into the chart', () => {
    const element = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
    const { svg, chart } = draw(numbered(2));

    chart.properties({ legendGroup: { renderTo: () => element } });
    expect([labels(svg), labels(element)]).toEqual([[], numbered(2)]);
    expect(element.getAttribute('height')).toBe('36');
  });
});
