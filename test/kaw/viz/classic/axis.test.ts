/*
 * Checks the axis of the classic charts as a module and the function that groups category labels
 * into levels. The axis is built with createAxis, given properties, data or a scale through
 * chained setters, and asked for its range, title, size or drawn labels. The level tests need no
 * DOM: they pass label columns and a band scale to categoryLevels and read back labels with their
 * extents. Columns and scales come from small builders, so each case shows just its members.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import type { LabelColumn } from '../../../../src/kaw/viz/classic/data/types.ts';
import ManifestRegister from '../../../../src/kaw/viz/classic/manifests/util/ManifestRegister.ts';
import categoryLevels from '../../../../src/kaw/viz/classic/modules/axis/categoryLevels.ts';
import NodeSelection from '../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import scale from '../../../../src/kaw/viz/classic/svg/scale.ts';
import ignite from '../../../../src/kaw/viz/classic/util/ignite.ts';
import { adapterOf, crosstable } from '../../../support/classicData.ts';
import type { ClassicModule } from '../../../support/classicModule.ts';

beforeAll(() => ManifestRegister.registerViz('viz/bar'));

/**
 * Called with an argument, properties sets and returns the axis, which lets the tests chain;
 * called without one, it returns the current values.
 */
const createAxis = (properties: object) =>
  ignite<ClassicModule>('kaw.viz.modules.axis', {}, 'v-m-xAxis').properties(properties);

describe('an axis', () => {
  // An end that is no number becomes NaN while the other is kept, but a range from 10 to 10 is
  // dropped altogether. Ticks are sorted and cleared of values that are not numbers, so 3, "x", 1
  // gives 1 to 3. A single tick spans nothing and yields no range.
  it.each([
    [
      'an end that is left to the data',
      { type: 'value', scale: { fixedRange: true, minValue: 'abc', maxValue: 50 } },
      { min: Number.NaN, max: 50, from: 'axis' },
    ],
    [
      'no range that is empty',
      { type: 'value', scale: { fixedRange: true, minValue: 10, maxValue: 10 } },
      undefined,
    ],
    [
      'no range that is not fixed',
      { type: 'value', scale: { minValue: 1, maxValue: 2 } },
      undefined,
    ],
    [
      'the ticks of a time axis',
      { type: 'timeValue', scale: { fixedTicks: [{ value: 3 }, { value: 'x' }, { value: 1 }] } },
      { min: 1, max: 3, ticks: [{ value: 1 }, { value: 3 }], from: 'axis' },
    ],
    ['no single tick', { type: 'timeValue', scale: { fixedTicks: [{ value: 3 }] } }, undefined],
  ])('fixes %s', (_name, properties, range) => {
    expect(createAxis(properties).range()).toEqual(range);
  });

  // Wrong or old forms are corrected when they are set, so properties() may return something else
  // than was passed in.
  it('puts its properties right', () => {
    const axis = createAxis({
      label: { formatString: [['0.0', '0.00'], ['#']] },
      maxSizeRatio: '0.3',
    });
    // Of a nested list of formats the first entry of the first list remains, and the text "0.3"
    // becomes a number.
    expect(axis.properties()).toMatchObject({
      label: { formatString: '0.0' },
      maxSizeRatio: 0.3,
      hideTitleFirst: true,
    });

    // A flat list stays as it is. A ratio of 1.5 is out of range and falls back to 0.25.
    axis.properties({ label: { formatString: ['0.0', '#'] }, maxSizeRatio: 1.5 });
    expect(axis.properties().label.formatString).toEqual(['0.0', '#']);
    expect(axis.properties().maxSizeRatio).toBe(0.25);

    // An empty colour leads to the default grey, and a colour in the properties outranks one set
    // through color().
    expect(axis.color('').properties().color).toBe('#8c8c8c');
    axis.properties({ color: 'red' });
    expect(axis.color('blue').color()).toBe('red');
  });

  // Order of precedence: a text in the properties, even an empty one, comes before title(), and
  // that before "No value". For a category axis the names of its dimensions are joined by a slash.
  it('is titled by the user, by the measures of the plot or by its dimensions', () => {
    const measures = [{ Profit: [[1, 2]], Revenue: [[3, 4]] }];
    const titleOf = (axes: object[], feeding?: Record<string, string[]>) => {
      const adapter = adapterOf(crosstable(axes as any, measures), feeding);
      return createAxis({ type: 'category' })
        .data(adapter.createDataAdapterForModule({ aa: [1] }))
        .title();
    };

    expect(titleOf([{ Country: ['A', 'B'], City: ['C', 'D'] }])).toBe('Country / City');
    // With "*" in the feeding the measures take part in the labels too, and the title says so
    // after the dimension.
    expect(
      titleOf([{ Country: ['A', 'B'] }], { axisLabels: ['1', '*'], primaryValues: ['#1'] }),
    ).toBe('Country - All Measures');

    const axis = createAxis({ type: 'value' });
    expect(axis.title()).toBe('No value');
    expect(axis.title('Profit').title()).toBe('Profit');
    expect(axis.properties({ title: { text: '' } }).title()).toBe('');
  });
});

it('an axis in the picture of a space is as thick as its labels are long, where there is room', () => {
  const members = crosstable([{ City: ['Wolfenbuettel', 'Rome'] }], [{ Profit: [[1, 2]] }]);
  // The scale gives each of the two cities a band of 250.
  const axis = createAxis({ type: 'category', position: 'bottom' })
    .data(adapterOf(members).createDataAdapterForModule({ aa: [1] }))
    .scale(scale.ordinal().domain([0, 1]).rangeBands([0, 500]));
  // Read before the angles are set: the setters change this same axis, so a later call could not
  // give the flat height.
  const { height } = axis.getPreferredSize();

  expect(axis.angle(110).tickAngle(150).getPreferredSize().height).toBeGreaterThan(2 * height);
  // An axis that is not drawn must take no room.
  expect(axis.drawable(false).getPreferredSize().height).toBe(0);
});

// The position and the space decide between full numbers and units: 800 is enough for ten digits,
// 200 is not. In the short form the given format is not applied, so 2B appears and not 2.00B.
it.each([
  ['left', 800, undefined, ['2000000000', '1000000000', '0']],
  ['left', 200, undefined, ['2B', '1B', '0']],
  ['left', 800, { formatString: '0.00' }, ['2000000000.00', '1000000000.00', '0.00']],
  ['left', 200, { formatString: '0.00' }, ['2B', '1B', '0']],
  ['bottom', 200, undefined, ['2B', '1B', '0']],
])('writes values with units where they are too long: %s %i', (position, space, label, texts) => {
  // The range runs from 50 to 0, so zero lies at the bottom, and the largest label is expected
  // first.
  const values = scale.linear().domain([0, 2e9]).range([50, 0]);
  const group = NodeSelection.of(document.createElementNS('http://www.w3.org/2000/svg', 'g'));

  createAxis({ type: 'value', position, label }).scale(values).space(space).render(group);
  const labels = group.selectAll('.v-label').nodes();
  expect(labels.map(({ textContent }) => textContent)).toEqual(texts);
});

describe('the levels of a category axis', () => {
  // dii numbers the rows of the column, and aa is the same for all of them.
  const column = (name: string, ...members: (string | number)[]): LabelColumn => ({
    col: { val: name },
    rows: members.map((val, dii) => ({ val, ctx: { path: { aa: 0, dii } } })),
  });
  // A column of measure names: its contexts carry mg and mi in place of aa and dii, and the type
  // tells it apart from a dimension.
  const names = (...members: string[]): LabelColumn => ({
    col: { val: 'Names' },
    type: 'MND',
    rows: members.map((val, mi) => ({ val, ctx: { path: { mg: 0, mi } } })),
  });
  // By default each band is 10 wide, so extents can be read off the index: bands 2 and 3 cover 20
  // to 40. Another range may run downwards.
  const bands = (count: number, range = [0, count * 10]) =>
    scale
      .ordinal()
      .domain([...new Array(count).keys()])
      .rangeBands(range);

  // Each expected string is one level, from the outermost inwards. Equal neighbours merge in the
  // outer levels, but only below the same parent: "y" under "a" and "y" under "b" stay two labels.
  // The innermost level keeps equal neighbours apart, as "a 0-10, a 10-20" shows. A member 0 must
  // not be taken for a missing one, and a column without members shows its name over the whole
  // range.
  it.each([
    ['one dimension', [column('A', 'a', 'a', 0)], bands(3), ['a 0-10, a 10-20, 0 20-30']],
    [
      'members that repeat within their parent only',
      [column('A', 'a', 'a', 'b', 'b'), column('B', 'x', 'y', 'y', 'z')],
      bands(4),
      ['a 0-20, b 20-40', 'x 0-10, y 10-20, y 20-30, z 30-40'],
    ],
    [
      'three dimensions',
      [column('A', 'a', 'a', 'b'), column('B', 'x', 'x', 'x'), column('C', 1, 2, 3)],
      bands(3),
      ['a 0-20, b 20-30', 'x 0-20, x 20-30', '1 0-10, 2 10-20, 3 20-30'],
    ],
    [
      'measures within each member',
      [column('A', 'a', 'b'), names('p', 'q')],
      bands(4),
      ['a 0-20, b 20-40', 'p 0-10, q 10-20, p 20-30, q 30-40'],
    ],
    [
      'members within each measure',
      [names('p', 'q', 'r'), column('A', 'a', 'b')],
      bands(6),
      ['p 0-20, q 20-40, r 40-60', 'a 0-10, b 10-20, a 20-30, b 30-40, a 40-50, b 50-60'],
    ],
    ['a range that runs down', [column('A', 'a', 'b')], bands(2, [20, 0]), ['b 0-10, a 10-20']],
    ['a dimension without members', [column('A')], bands(2), ['A 0-20']],
    ['labels for several bands', [column('A', 'a', 'b')], bands(4), ['a 0-20, b 20-40']],
  ])('show %s', (_name, columns, categories, expected) => {
    // Turns a level into text such as "a 0-20, b 20-40", pairing each label with the extent at the
    // same index.
    const levels = categoryLevels(columns, categories).map(({ domain, range }) =>
      domain.map(({ val }, index) => `${val} ${range[index].join('-')}`).join(', '),
    );
    expect(levels).toEqual(expected);
  });

  it('know for which members a label stands, and leave the data as it is', () => {
    const columns = [column('A', 'a', 'a', 'b'), column('B', 'x', 'y', 'z')];
    // Copied before the first call, since the last check has to notice members that were merged in
    // place.
    const copy = structuredClone(columns);
    const [{ domain, itemIndexRange }] = categoryLevels(columns, bands(3));

    // The label "a" was merged from rows 0 and 1, so it has to carry the contexts of both for a
    // selection to reach them.
    expect(domain[0].labelContexts!.map(({ path }) => path.dii)).toEqual([0, 1]);
    // First and last index, both included: "a" covers rows 0 to 1 and "b" just row 2.
    expect(itemIndexRange).toEqual([
      [0, 1],
      [2, 2],
    ]);
    const [, { domain: inner }] = categoryLevels(
      [column('A', 'a', 'b'), names('p', 'q')],
      bands(4),
    );
    // The fourth label is "q" below "b". Its path joins the position of the member, dii 1, with
    // that of the measure, mi 1.
    expect(inner[3].ctx.path).toEqual({ aa: 0, dii: 1, mg: 0, mi: 1 });
    expect(columns).toEqual(copy);
  });
});
