/*
 * Draws whole charts and reads their value and category axes back from the SVG, as texts,
 * positions, ticks and colours. Rows come from rowsOf, draw fills in a plain column chart for
 * whatever a case leaves open, and plotBox gives the rectangle against which label positions are
 * measured. The first block runs many kinds of data through several sizes and looks for
 * overlapping or overflowing texts, while the later blocks fix single rules of each axis.
 * Positions are compared in the coordinates of the chart, because axis and plot sit in groups of
 * their own.
 */
import { describe, expect, it } from 'vitest';
import type { LabelRenderer } from '../../../../../../src/kaw/viz/chart/components/axis/renderer/LabelRenderer.ts';
import Constants from '../../../../../../src/kaw/viz/framework/common/util/Constants.ts';
import DataGraphics from '../../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { type ChartRequest, drawChart, textsOf } from '../../../../../support/charts.ts';
import { drawnTexts, inChart, textFaults } from '../../../../../support/chartTexts.ts';

/**
 * Only the bodies are searched, so that axis titles do not count as labels.
 */
const CATEGORIES = '.v-m-categoryAxis .v-m-axisBody';
const VALUES = '.v-m-valueAxis .v-m-axisBody';
const flat = { categoryAxis: ['Item'], valueAxis: ['Sales'] };
const grouped = { categoryAxis: ['Group', 'Item'], valueAxis: ['Sales'] };

/**
 * Groups are cut by whole division: with perGroup 3, the rows 0 to 2 form Group 0 and row 3 opens
 * Group 1. Values count up from 1 unless a function is given.
 */
function rowsOf(count: number, item = 'Item', perGroup = 4, value = (index: number) => index + 1) {
  return Array.from({ length: count }, (_, index) => ({
    Group: `Group ${Math.floor(index / perGroup)}`,
    Item: `${item} ${index}`,
    Sales: value(index),
  }));
}

/**
 * The request is spread last and replaces whole keys, so given properties or bindings are not
 * merged with the defaults.
 */
function draw(request: Partial<ChartRequest>): SVGSVGElement {
  return drawChart({ type: 'column', rows: rowsOf(4), bindings: flat, ...request });
}

function plotBox(svg: Element) {
  const bound = svg.querySelector('.v-plot-bound')!;
  // The corner has to be converted, since the plot is moved by the groups around it; width and
  // height are taken as they stand.
  const [x, y] = inChart(bound, [0, 0]);
  return {
    x,
    y,
    width: Number(bound.getAttribute('width')),
    height: Number(bound.getAttribute('height')),
  };
}

describe('the texts of a chart', () => {
  const long = 'A label that goes on and on, far beyond what any axis could show of it,';
  // The large values run from -390 to 130 million in steps of 130 million. Groups of 5 among 12
  // rows and of 7 among 200 leave a shorter last group, so the bands of the outer level differ in
  // width.
  const data = {
    'one row': { rows: rowsOf(1) },
    'twelve rows': { rows: rowsOf(12) },
    '200 rows': { rows: rowsOf(200) },
    'long labels': { rows: rowsOf(5, long) },
    'large values of both signs': { rows: rowsOf(5, '', 4, (index) => (index - 3) * 1.3e8) },
    'two levels': { rows: rowsOf(12), bindings: grouped },
    'two levels of long labels': { rows: rowsOf(12, long, 5), bindings: grouped },
    'two levels of 200 rows': { rows: rowsOf(200, 'Item', 7), bindings: grouped },
  };
  const sizes: [number, number][] = [
    [200, 120],
    [320, 180],
    [800, 500],
  ];

  describe.each(['column', 'bar'])('of the type %s', (type) => {
    it.each(Object.entries(data))('neither overlap nor leave it: %s', (_name, given) => {
      for (const size of sizes) {
        for (const visible of [true, false]) {
          const properties = { title: { visible }, categoryAxis: { title: { visible } } };
          const svg = draw({ type, size, properties, ...given });

          expect(textFaults(svg, size)).toEqual([]);
          // An axis that drew nothing would have no faulty text either, so the wider sizes must
          // also show labels. At a width of 200 an axis may stay empty.
          if (size[0] > 200) {
            expect(textsOf(svg, CATEGORIES)).not.toEqual([]);
            expect(textsOf(svg, VALUES).length).toBeGreaterThan(1);
          }
        }
      }
    });
  });
});

describe('a value axis', () => {
  // The number picks the coordinate to compare, 0 for x and 1 for y. In SVG y grows downwards, so
  // the share is turned round for an upright axis unless the axis itself runs from the top.
  it.each([
    ['column', {}, 1, (share: number) => 1 - share],
    ['column', { valueAxis: { layout: { direction: 'topDown' } } }, 1, (share: number) => share],
    ['bar', { general: { layout: { padding: 30 } } }, 0, (share: number) => share],
  ])('puts each label at its value: %s %j', (type, properties, direction, shareOfPlot) => {
    const svg = draw({ type, properties, rows: rowsOf(2, 'Item', 4, (index) => [-35, 92][index]) });
    const { x, y, width, height } = plotBox(svg);
    const labels = drawnTexts(svg, VALUES);
    const values = labels.map(({ text }) => Number(text));
    const [low, high] = [Math.min(...values), Math.max(...values)];

    expect(values).toContain(0);
    expect(low <= -35 && high >= 92).toBe(true);
    labels.forEach(({ centre }, index) => {
      // With ends at -50 and 100, for instance, the label 0 has the share 50 / 150, a third of the
      // way from the low end. The check below allows half a pixel.
      const share = shareOfPlot((values[index] - low) / (high - low));
      const expected = direction ? y + share * height : x + share * width;
      expect(centre[direction]).toBeCloseTo(expected, 0);
    });
  });

  // The default rows reach 4, which gives '4.0'. A share is written with a percent sign by
  // default, but a format of null or 'u' leaves the bare number 100.
  it.each([
    ['column', { formatString: '0.0' }, '4.0'],
    ['100_stacked_column', {}, '100%'],
    ['100_stacked_column', { formatString: null }, '100'],
    ['100_stacked_column', { formatString: 'u' }, '100'],
  ])('formats the labels of %s with %j', (type, label, highest) => {
    expect(textsOf(draw({ type, properties: { valueAxis: { label } } }), VALUES).at(-1)).toBe(
      highest,
    );
  });

  // The comma at the end of a number format divides by a thousand, so 20,000 stands for 20
  // million. Lack of width must not make the axis give up the format.
  it.each([
    ['0.0%', 0.85, ['0.0%', '100.0%']],
    ['#,##0,', 18_200_000, ['0', '20,000']],
  ])('that lies keeps the format %s in a narrow chart', (formatString, value, ends) => {
    const texts = textsOf(
      draw({
        type: 'bar',
        size: [180, 180],
        rows: rowsOf(2, 'Region', 4, () => value),
        properties: { valueAxis: { label: { formatString } } },
      }),
      VALUES,
    );

    expect([texts[0], texts.at(-1)]).toEqual(ends);
  });

  // A value of 4e6 is labelled 4 only if the title carries the M; one without the other would
  // mislead by a factor of a million.
  it.each(['0', null])(
    'scales its labels by the factor that its title names: %s',
    (formatString) => {
      const properties = {
        general: { enableScalingFactor: true },
        valueAxis: { label: { formatString } },
      };
      const svg = draw({ rows: rowsOf(1, 'Item', 1, () => 4e6), properties });

      expect(textsOf(svg, VALUES).at(-1)).toBe('4');
      expect(textsOf(svg, '.v-m-valueAxis .v-m-axisTitle')[0]).toMatch(/^Sales.*M/);
    },
  );

  it.each([
    ['is centred where the plot can make room', 1000, {}, true],
    [
      'ends at its tick within a padding that is set',
      1000,
      { general: { layout: { padding: 9 } } },
      false,
    ],
    ['ends at its tick when it is long', 3e8, {}, false],
    ['is centred at the left end', 1e9, { valueAxis: { layout: { direction: 'topDown' } } }, true],
    [
      'keeps clear of a legend beside it',
      1e14,
      { legend: { visible: true }, legendGroup: { layout: { position: 'right' } } },
      true,
    ],
  ])('that lies has a last label that %s', (_name, value, settings, isCentred) => {
    const properties = { legend: { visible: false }, ...settings };
    const svg = draw({
      type: 'bar',
      size: [420, 180],
      rows: rowsOf(1, '', 1, () => value),
      properties,
    });
    const { x, width } = plotBox(svg);
    const { centre, corners } = drawnTexts(svg, VALUES).at(-1)!;
    const legend = svg.querySelector('.v-m-legendGroup text');
    // Both ends of the plot are tried, because an axis that runs the other way has its last label
    // at the left.
    const distance = Math.min(...[x, x + width].map((end) => Math.abs(centre[0] - end)));

    expect(distance < 0.5).toBe(isCentred);
    // Without a legend the right edge of the chart, 420, is the limit.
    expect(corners[1][0]).toBeLessThan(legend ? inChart(legend, [0, 0])[0] : 420);
  });

  it('gives its title the colour of its line by the number of value axes', () => {
    // The pair holds one setting for a chart with a single value axis and one for a chart with
    // two, so only the dual chart gets a red title.
    const valueAxis = { color: '#ff0000', title: { applyAxislineColor: [false, true] } };
    const isRed = (request: Partial<ChartRequest>) =>
      draw({ ...request, properties: { valueAxis } })
        .querySelector('.v-m-valueAxis .v-m-axisTitle text')
        ?.getAttribute('fill') === '#ff0000';
    const bindings = { ...flat, valueAxis2: ['Cost'], color: ['measureNames'] };

    expect([isRed({}), isRed({ type: 'dual_column', bindings })]).toEqual([false, true]);
  });

  it('keeps fixed ends that lie between ticks', () => {
    // Neither 1.3 nor 97 is a round step, yet both must appear as they are and not be widened to
    // the next tick.
    const labels = textsOf(draw({ scales: [{ feed: 'valueAxis', min: 1.3, max: 97 }] }), VALUES);
    expect([labels[0], labels.at(-1)]).toEqual(['1.3', '97']);
  });

  it('draws its line on the edge of the plot, with a tick for each label', () => {
    const valueAxis = {
      color: '#ff0000',
      axisLine: { visible: true },
      axisTick: { visible: true },
    };
    const svg = draw({ properties: { valueAxis } });
    const line = svg.querySelector(`${VALUES} .v-axisline`)!;

    // The start of the line is converted first, since x1 counts within the group of the axis.
    expect(inChart(line, [Number(line.getAttribute('x1')), 0])[0]).toBeCloseTo(plotBox(svg).x);
    expect(line.getAttribute('stroke')).toBe('#ff0000');
    expect(svg.querySelectorAll(`${VALUES} .v-tick`)).toHaveLength(textsOf(svg, VALUES).length);
  });

  // The padding is fixed at 10, so the left edge of the plot shows the thickness of the axis
  // directly: 10 + 150 = 160, or just 10 when it is hidden.
  it('takes the thickness that the settings fix, and none when it is hidden', () => {
    const plotLeft = (valueAxis: object) =>
      plotBox(draw({ properties: { general: { layout: { padding: 10 } }, valueAxis } })).x;

    expect(plotLeft({ layout: { width: 150 } })).toBe(160);
    expect(plotLeft({ visible: false })).toBe(10);
  });
});

describe('a category axis', () => {
  // Only the part before the first space is kept, so the centre of rotation drops out and labels
  // turned by the same angle give one entry. A set with a single member therefore means that all
  // labels stand alike.
  const rotations = (svg: Element) =>
    new Set(
      Array.from(
        svg.querySelectorAll('.v-axis-item'),
        (item) => item.getAttribute('transform')?.split(' ')[0] ?? 'flat',
      ),
    );

  // The rows rise from 4 to 24 to 200 to pass from flat to rotated to thinned labels. At the fixed
  // angle 0 rotation is no way out, so 24 labels are shortened and 200 are thinned.
  it.each([
    ['lays labels flat while they fit', 4, {}, 'flat', true],
    ['rotates them when they do not', 24, {}, 'rotate(-45', true],
    ['shows every n-th when that is not enough', 200, {}, 'rotate(-45', false],
    ['rotates them on demand', 4, { rotation: 'fixed', angle: 90 }, 'rotate(-90', true],
    ['cuts them at the angle 0', 24, { angle: 0 }, 'flat', true],
    ['thins them at the angle 0', 200, { angle: 0 }, 'flat', false],
  ])('%s', (_name, count, label, stance, showsAll) => {
    const svg = draw({ rows: rowsOf(count), properties: { categoryAxis: { label } } });
    const shown = textsOf(svg, CATEGORIES).length;

    expect(rotations(svg)).toEqual(new Set([stance]));
    expect(shown === count).toBe(showsAll);
    // Leaving out nearly all labels would also avoid overlaps, hence the lower bound.
    expect(shown).toBeGreaterThan(3);
    expect(textFaults(svg, [800, 500])).toEqual([]);
  });

  it.each([flat, grouped])(
    'lays some labels flat where rotated ones would be stubs: %j',
    (bindings) => {
      const svg = draw({ size: [320, 180], rows: rowsOf(200), bindings });

      expect(rotations(svg)).toEqual(new Set(['flat']));
      // At least three labels must remain, each a word and a number to the end, which an ellipsis
      // would break.
      expect(textsOf(svg, CATEGORIES).join()).toMatch(/^\w+ \d+(,\w+ \d+){2,}$/);
    },
  );

  it('cuts no label to nothing', () => {
    const properties = { categoryAxis: { title: { visible: false }, layout: { width: 24 } } };
    const svg = draw({ type: 'bar', rows: rowsOf(2), properties });

    // A thickness of 24 leaves hardly any room, yet one letter stays before the dots.
    expect(textsOf(svg, CATEGORIES)).toEqual(['I...', 'I...']);
  });

  // Spreading the size makes a mutable pair out of the readonly one that "as const" gives.
  it.each([
    ['bar', [343, 200], 12],
    ['column', [343, 200], 20],
  ] as const)(
    'begins with its first label where a %s of %j shows some',
    (type, [...size], count) => {
      const texts = textsOf(draw({ type, size, rows: rowsOf(count) }), CATEGORIES);

      // Thinning counts from the first label, so Item 0 stays whatever the interval is.
      expect(texts[0]).toBe('Item 0');
      expect(texts.length).toBeLessThan(count);
    },
  );

  // A rotated label reaches to the left of its band. With the value axis hidden nothing else holds
  // that space free, and the first label would be cut at the edge of the chart.
  it('moves the plot aside for the first leaning label where no value axis gives it room', () => {
    const svg = draw({
      size: [320, 180],
      rows: rowsOf(12),
      properties: {
        title: { visible: false },
        valueAxis: { visible: false },
        legend: { visible: false },
      },
    });

    expect(textsOf(svg, CATEGORIES)[0]).toBe('Item 0');
    expect(textFaults(svg, [320, 180])).toEqual([]);
  });

  it('centres labels and their groups on the bands, between short and long ticks', () => {
    const svg = draw({ rows: rowsOf(4, 'Item', 3), bindings: grouped });
    const { x, width } = plotBox(svg);
    const shares = drawnTexts(svg, CATEGORIES).map(({ text, centre }) => [
      text,
      Number(((centre[0] - x) / width).toFixed(3)),
    ]);

    // Four bands have their centres at 0.125, 0.375, 0.625 and 0.875. Group 0 spans three of them,
    // so its centre is 1.5 / 4 = 0.375, while Group 1 shares the centre of its only item.
    expect(Object.fromEntries(shares)).toEqual({
      'Item 0': 0.125,
      'Item 1': 0.375,
      'Item 2': 0.625,
      'Item 3': 0.875,
      'Group 0': 0.375,
      'Group 1': 0.875,
    });
    // Four bands have five borders: the three that bound a group get long ticks, the two inside
    // Group 0 short ones.
    expect(svg.querySelectorAll(`${CATEGORIES} .v-long-tick`)).toHaveLength(3);
    expect(svg.querySelectorAll(`${CATEGORIES} .v-tick`)).toHaveLength(2);
    // The label of a group carries its own context and those of the items below it.
    expect(DataGraphics.getContext(svg.querySelector('.index_1 .v-axis-item'))).toMatchObject({
      ctx: { Group: 'Group 0' },
      children: [{ Item: 'Item 0' }, { Item: 'Item 1' }, { Item: 'Item 2' }],
    });
  });

  it('wraps flat labels into the lines that the settings allow', () => {
    const label = { angle: 0, linesOfWrap: 2 };

    const rows = rowsOf(4, 'Northern region');
    const wrapped = draw({ size: [400, 300], rows, properties: { categoryAxis: { label } } });

    // Each wrapped line is a child element of its own, so the words are compared line by line and
    // not as one text.
    expect(
      Array.from(wrapped.querySelector('.v-axis-item text')!.children, (line) => line.textContent),
    ).toEqual(['Northern', 'region 0']);
  });

  it('greys the title of a field whose labels are left out', () => {
    const properties = { categoryAxis: { label: { hideSubLevels: true } } };
    const svg = draw({ rows: rowsOf(8), bindings: grouped, properties });
    const pieces = svg.querySelectorAll('.v-m-categoryAxis .v-m-axisTitle tspan');

    expect(textsOf(svg, CATEGORIES)).toEqual(['Group 0', 'Group 1']);
    // The separator belongs to the grey piece. A null fill means that the piece takes over the
    // colour of the title.
    expect(Array.from(pieces, (piece) => [piece.textContent, piece.getAttribute('fill')])).toEqual([
      ['Group', null],
      [' / Item', Constants.AXIS.HIDDEN_TITLE.COLOR],
    ]);
  });

  it('keeps line and ticks without labels', () => {
    const svg = draw({ properties: { categoryAxis: { label: { visible: false } } } });

    expect(textsOf(svg, CATEGORIES)).toEqual([]);
    // Four bands have five ticks, which makes six with the line.
    expect(svg.querySelectorAll(`${CATEGORIES} :is(.v-axisline, .v-tick)`)).toHaveLength(6);
  });

  it('shows display texts, missing members and any name', () => {
    // The name '__proto__' would be lost as a key of a plain object, and '<&>' would break the
    // drawing if it were inserted as markup.
    const rows = [{ v: 'de', d: 'Germany' }, null, '__proto__', '<&>'].map((Item) => ({
      Item,
      Sales: 1,
    }));
    expect(textsOf(draw({ rows }), CATEGORIES)).toEqual([
      'Germany',
      'No value',
      '__proto__',
      '<&>',
    ]);
  });

  it('lets a custom renderer draw labels, and draws those that it leaves', () => {
    // Returning null hands a label back to the axis, while defaults.renderer lets the custom one
    // reuse the usual drawing with another text.
    const labelRenderer: LabelRenderer = (config, defaults) =>
      config.ctx.Item === 'Item 1' ? defaults.renderer({ ...config, text: 'Mine' }) : null;
    const svg = draw({ rows: rowsOf(3), properties: { categoryAxis: { labelRenderer } } });

    expect(textsOf(svg, CATEGORIES)).toEqual(['Item 0', 'Mine', 'Item 2']);
  });

  it('ignores a renderer that is no function, as a manifest may name one', () => {
    // A string cannot be called, so without a check of its type the drawing would throw.
    const svg = draw({ rows: rowsOf(1), properties: { categoryAxis: { labelRenderer: 'mine' } } });
    expect(textsOf(svg, CATEGORIES)).toEqual(['Item 0']);
  });
});
