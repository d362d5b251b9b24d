/*
 * Checks how conditions pick out data points, for colouring by rules and for clearing a selection.
 * The tables test the comparison in layers: first two paths, then a path with a value, then points
 * that show several measures at once. A later test draws columns with a list of rules and asks
 * `getSemanticFormat` about the same marks, so that the drawn colour and the answer cannot drift
 * apart. The last one works on bare elements with data attached and needs no plot.
 */
import { describe, expect, it } from 'vitest';
import type { SelectionPath } from '../../../../../src/kaw/viz/classic/data/types.ts';
import VerticalBar from '../../../../../src/kaw/viz/classic/modules/manifests/xy/VerticalBar.ts';
import defaultSelectionUtil from '../../../../../src/kaw/viz/classic/modules/util/defaultSelectionUtil.ts';
import selectionUtil, {
  type FormatRule,
  type PointDatum,
} from '../../../../../src/kaw/viz/classic/modules/util/selectionUtil.ts';
import DataGraphics from '../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { adapterOf, crosstable } from '../../../../support/classicData.ts';
import { drawPlot, marksOf } from '../../../../support/classicPlots.ts';

const at = (path: SelectionPath) => ({ path });

describe('a rule and a data point', () => {
  // The first path is the demand and the second the place: keys that only the second one has, such
  // as `dii_a2` and `mi`, do not matter. A null entry equals a missing one, but an empty path does
  // not fit a missing path.
  it.each<[SelectionPath | null, SelectionPath | null, boolean]>([
    [{ dii_a1: 2, mg: 0 }, { dii_a1: 2, dii_a2: 5, mg: 0, mi: 1 }, true],
    [{ dii_a1: 2 }, { dii_a1: 3 }, false],
    [{ dii_a1: null }, {}, true],
    [null, null, true],
    [{}, null, false],
  ])('have places that fit: %j and %j', (a, b, isEqual) => {
    expect(selectionUtil.ctxEqual(a, b)).toBe(isEqual);
  });

  // Both ends of a range belong to it, and a range without ends matches nothing. Null needs its
  // own care, since a plain `null <= 10` is true in JavaScript. The value alone is never enough:
  // each row is repeated with another member, 2 instead of 1, and must then fail, even where any
  // value will do.
  it.each<[string, unknown, unknown, boolean]>([
    ['any value', undefined, 5, true],
    ['a number', 121, 121, true],
    ['a number as text', '121', 121, true],
    ['one of a list', [121, 122], 122, true],
    ['the lower end', { min: 100 }, 100, true],
    ['less', { min: 100 }, 99.99, false],
    ['the upper end', { min: 1, max: 5 }, 5, true],
    ['an empty range', {}, 5, false],
    ['no value for a range', { max: 10 }, null, false],
    ['no value', null, null, true],
  ])('agree in their value: %s', (_, wanted, val, isMatch) => {
    const datum = { ctx: at({ mg: 0, mi: 0, dii_a1: 1 }), val };
    expect(selectionUtil.itemMatch(datum, [{ ctx: at({ dii_a1: 1 }), val: wanted }])).toBe(isMatch);
    expect(selectionUtil.itemMatch(datum, [{ ctx: at({ dii_a1: 2 }), val: wanted }])).toBe(false);
  });

  // Without `ctxIndex` both values have to be 5; with it, only the value at that index counts, so
  // [6, 5] matches at 1 and fails at 0.
  it.each<[string, PointDatum, boolean]>([
    ['both of its values', { val: [5, 5] }, true],
    ['one of its values', { val: [5, 6] }, false],
    ['the value that counts', { val: [6, 5], ctxIndex: 1 }, true],
    ['another than that which counts', { val: [6, 5], ctxIndex: 0 }, false],
  ])('of several measures: %s', (_, datum, isMatch) => {
    const ctx = [at({ mg: 0, mi: 0 }), at({ mg: 1, mi: 0 })];
    const checks = ctx.map((context) => ({ ctx: context, val: 5 }));
    expect(selectionUtil.itemMatch({ ctx, ...datum }, checks)).toBe(isMatch);
  });

  it('of which one names a member, whatever measures the point shows', () => {
    const ctx = [at({ mg: 0, dii_a1: 1 }), null, at({ mg: 2, dii_a1: 1 })];
    const checksOf = (dii_a1: number) =>
      [0, 1, 2].map((mg) => ({ ctx: at({ mg, mi: 0, dii_a1 }), val: undefined }));
    // The point has a gap at the second measure, and its paths carry no `mi`. Neither may prevent
    // the match; the member alone decides, so 1 fits and 0 does not.
    expect(selectionUtil.itemMatch({ ctx, val: [1, null, 3] }, checksOf(1))).toBe(true);
    expect(selectionUtil.itemMatch({ ctx, val: [1, null, 3] }, checksOf(0))).toBe(false);
  });
});

it('the last rule that means a data point colours it', () => {
  const dataset = crosstable(
    [{ land: ['DE', 'FR', 'IT'] }],
    [{ sales: [[10, 20, null]], cost: [[30, 40, 50]] }],
  );
  // Entries of a condition are alternatives, while the keys within one entry must hold together.
  // The three blue rules must match nothing: an empty condition, a missing one, and names such as
  // `constructor` and `__proto__` that plain objects inherit. As later rules win, a wrong match
  // would show up in blue.
  const rules: FormatRule[] = [
    { condition: [{ land: ['DE', 'FR'], sales: { max: 100 } }, { cost: 50 }], color: '#ff0000' },
    { condition: [{ land: 'FR' }], color: '#00ff00' },
    { condition: [], color: '#0000ff' },
    { color: '#0000ff' },
    { condition: [{ constructor: 'FR' }, { land: '__proto__' }], color: '#0000ff' },
  ];
  const { root } = drawPlot(VerticalBar, {
    dataset,
    properties: { formatRules: rules, colorPalette: ['#000000'] },
  });

  // The order is sales, then cost, country by country. Sales of 10 in DE is red; cost of 30 there
  // meets no rule and keeps the black of the palette. Both FR columns are green, since the second
  // rule overrides the red that sales of 20 would get. In IT the missing sales stay black and cost
  // of 50 is red.
  const colors = ['#ff0000', '#000000', '#00ff00', '#00ff00', '#000000', '#ff0000'];
  expect(marksOf(root).map((mark) => mark[4])).toEqual(colors);

  const data = root
    .selectAll('.v-datapoint')
    .nodes()
    .map((node) => DataGraphics.getContext(node));
  const adapter = adapterOf(dataset);
  expect(
    data.map((datum) => selectionUtil.getSemanticFormat(rules, adapter, datum)?.color),
  ).toEqual(colors.map((color) => (color === '#000000' ? undefined : color)));
});

it('the data notes which points are selected', () => {
  const infos = [
    { defaultSelection: { isSelected: true } },
    null,
    { defaultSelection: { isSelected: true } },
  ];
  const [several, single, bare] = [
    { info: infos },
    { info: { defaultSelection: { isSelected: true } } },
    {},
  ].map((datum) => {
    const node = document.createElement('div');
    DataGraphics.setDatum(node, datum);
    return node;
  });
  // Nodes come as a list or as a single one. A datum without `info`, an element without a datum
  // and a null among the infos must all be passed over. The flags are changed in place, which is
  // why `infos` itself shows the result.
  defaultSelectionUtil.clearSelectionInfo(null, false, [
    several,
    bare,
    document.createElement('div'),
  ]);
  defaultSelectionUtil.clearSelectionInfo(null, false, single);
  expect(infos.map((info) => info?.defaultSelection.isSelected)).toEqual([false, undefined, false]);
  expect(DataGraphics.getContext(single)).toEqual({
    info: { defaultSelection: { isSelected: false } },
  });
});
