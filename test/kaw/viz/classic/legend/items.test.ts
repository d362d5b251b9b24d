/*
 * Checks how legend items are read from data. Columns of members or measure names become labels
 * with a text and the path of the data points they select, and the domain of a colour scale
 * becomes labels for ranges. Small builders make the columns and scales, and most expectations
 * look at the title and the texts, since these show how the columns were combined. The paths are
 * checked apart, as selection depends on them.
 */
import { describe, expect, it } from 'vitest';
import type { LabelColumn } from '../../../../../src/kaw/viz/classic/data/types.ts';
import readBubbleColors from '../../../../../src/kaw/viz/classic/modules/legend/readBubbleColors.ts';
import readColors from '../../../../../src/kaw/viz/classic/modules/legend/readColors.ts';
import readRanges from '../../../../../src/kaw/viz/classic/modules/legend/readRanges.ts';
import type { ParsedLegend } from '../../../../../src/kaw/viz/classic/modules/legend/types.ts';
import MeasureBasedColoring from '../../../../../src/kaw/viz/classic/util/MeasureBasedColoring.ts';

/**
 * The path tells the axis by aa and the member by its index dii, so two columns need different
 * values of aa to count as different dimensions.
 */
const members = (name: string, values: (string | null)[], aa = 1): LabelColumn => ({
  col: { val: name },
  rows: values.map((val, dii) => ({ val, ctx: { type: 'Dimension', path: { aa, di: 0, dii } } })),
});
/**
 * The type MND marks a column of measure names, whose paths hold the index of the measure instead
 * of a member.
 */
const measures = (...names: string[]): LabelColumn => ({
  col: { val: 'Measure Names' },
  type: 'MND',
  rows: names.map((val, mi) => ({ val, ctx: { path: { mg: 0, mi } } })),
});
const textsOf = ({ labels }: ParsedLegend) => labels.map(({ val }) => val);

describe('the items for colours and shapes', () => {
  const letters = members('Letter', ['A', 'B']);
  const sizes = members('Size', ['S', 'L'], 2);
  // A single measure tells nothing apart, so it drops out of title and texts wherever there are
  // members beside it. Two measures are kept.
  const [one, two] = [measures('Sales'), measures('Sales', 'Costs')];

  // Columns are the name, the colours, the shapes, the title and the texts. Two dimensions for
  // colours are paired row by row (A / S, B / L), while colours and shapes, or members and
  // measures, are crossed with the first one changing slowest.
  it.each<[string, LabelColumn[], LabelColumn[], string, string[]]>([
    ['two dimensions', [letters, sizes], [], 'Letter / Size', ['A / S', 'B / L']],
    [
      'names of measures around members',
      [two, letters],
      [],
      'All Measures - Letter',
      ['Sales - A', 'Sales - B', 'Costs - A', 'Costs - B'],
    ],
    [
      'names of measures within members',
      [letters, two],
      [],
      'Letter - All Measures',
      ['A - Sales', 'A - Costs', 'B - Sales', 'B - Costs'],
    ],
    ['one measure beside members', [letters, one], [], 'Letter', ['A', 'B']],
    ['one measure alone', [one], [], 'All Measures', ['Sales']],
    ['shapes alone', [], [letters], 'Letter', ['A', 'B']],
    ['one measure, and shapes', [one], [letters], 'Letter', ['A', 'B']],
    ['colours, and one measure as shape', [letters], [one], 'Letter', ['A', 'B']],
    ['both', [letters], [sizes], 'Letter / Size', ['A / S', 'A / L', 'B / S', 'B / L']],
    [
      'measures and shapes',
      [two],
      [sizes],
      'All Measures - Size',
      ['Sales - S', 'Sales - L', 'Costs - S', 'Costs - L'],
    ],
  ])('of %s', (_name, colors, shapes, title, texts) => {
    const items = readColors(colors, shapes);
    expect([items.title, textsOf(items)]).toEqual([title, texts]);
  });

  it('select their data points', () => {
    // Letters come first and measures within them, so index 3 is the second letter with the second
    // measure. The path merges both: aa 1 and dii 1 become dii_a2: 1, beside the mg and mi of the
    // measure.
    expect(readColors([letters], [two]).labels[3]).toEqual({
      val: 'B - Costs',
      ctx: { path: { dii_a2: 1, mg: 0, mi: 1 } },
      orignialVal: ['B', 'Costs'],
    });
  });

  it('say what members are called, and how many one stands for', () => {
    // The third row is a copy of the first, made to stand for the binned rest further down.
    const [first, second, others] = letters.rows.concat(letters.rows[0]);
    // A label of type string replaces the value. One of type url is no text, so the second row
    // falls back to its null value, shown as "No value". The number of binned members is put in
    // brackets.
    const rows = [
      { ...first, info: { customlabel: { type: 'string', val: 'First' } } },
      { ...second, val: null, info: { customlabel: { type: 'url', val: 'b.png' } } },
      { ...others, val: 'Others', dataTransformInfo: { autoBinning: { othersNum: 7 } } },
    ];
    const inner = members('Size', ['S', 'L', '']);
    expect(textsOf(readColors([{ ...letters, rows }, inner], []))).toEqual([
      'First / S',
      'No value / L',
      'Others(7)',
    ]);
  });

  it('are one for all bubbles with the same value', () => {
    const items = readBubbleColors([members('Letter', ['A', 'B', 'A'])], []);
    expect(textsOf(items)).toEqual(['A', 'B']);
    // Equal values share an item, and its path lists the index of every member: A is at 0 and 2, B
    // at 1.
    expect(items.labels.map(({ ctx }) => ctx.path)).toEqual([{ dii_a2: [0, 2] }, { dii_a2: [1] }]);
  });
});

describe('the items for ranges of values', () => {
  // As a bound, the largest number stands for an open end, below when negative and above when
  // positive.
  const { MAX_VALUE } = Number;
  const scaleOf = (...domain: number[][]) => {
    // The scale is made for as many ranges as there are in the domain, which is then replaced by
    // the one to test. An empty domainInfo for each range means that no range has a text of its
    // own.
    const scale = MeasureBasedColoring.getScale(0, 1, domain.length, '#000000', '#ffffff');
    return Object.assign(scale.domain(domain), { domainInfo: domain.map(() => ({})) }) as any;
  };

  it.each([
    [
      'open at both ends, with missing values',
      [[-MAX_VALUE, 10], [10, 20], [20, MAX_VALUE], []],
      undefined,
      [20, '<10', undefined, 'N/A'],
      '>20',
    ],
    [
      'closed',
      [
        [0, 10],
        [10, 20],
      ],
      undefined,
      [10, 0],
      20,
    ],
    [
      'formatted',
      [
        [-MAX_VALUE, 10],
        [10, 20],
      ],
      '0.0',
      ['<10.0', undefined],
      '20.0',
    ],
    ['a single one that is open below', [[-MAX_VALUE, 10]], undefined, [undefined], 10],
    ['missing values alone', [[]], undefined, ['N/A'], undefined],
  ])('%s', (_name, domain, pattern, values, upper) => {
    // Labels go from the highest range down, the reverse of the domain. With 10 to 20 between two
    // open ranges, the first has the lower bound 20 and the upper text ">20", the next one "<10",
    // and the lowest has no bound left to show. Without a pattern, closed bounds stay numbers.
    const { labels } = readRanges(scaleOf(...domain), pattern);
    expect([labels.map(({ val }) => val), labels[0].val1]).toEqual([values, upper]);
  });

  it('have the colours of their ranges', () => {
    const scale = MeasureBasedColoring.getColorScale(0, 100, true, {
      numberOfTicks: 2,
      colorPalette: ['#111111', '#222222'],
      nullColor: '#eeeeee',
    });
    // The colours are reversed along with the ranges, and the one for missing values stays at the
    // end.
    expect(readRanges(scale).colors).toEqual(['#222222', '#111111', '#eeeeee']);
  });
});
