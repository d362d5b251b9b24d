/*
 * Checks how contexts, objects that map field ids to values, are compared with rows, turned into
 * text and looked up. FIELDS fixes the order in which rows list their values, land before year.
 */
import { expect, it } from 'vitest';
import ContextUtil from '../../../../../../src/kaw/viz/chart/components/util/ContextUtil.ts';
import type {
  DataContext,
  DimensionValue,
  FieldMetadata,
} from '../../../../../../src/kaw/viz/framework/chartmodel/types.ts';

const FIELDS: FieldMetadata[] = ['land', 'year'].map((id) => ({ id, type: 'Dimension' }));

// The order of keys and extra keys do not matter, but every field must be present with a value of
// the same type: the text "2019" is not the number 2019. A display text under "land.d" does not
// prevent a match.
it.each<[DataContext, DimensionValue[], boolean]>([
  [{ year: 2019, land: 'DE', other: 1 }, ['DE', 2019], true],
  [{ land: 'DE' }, ['DE', 2019], false],
  [{ land: 'DE', year: '2019' }, ['DE', 2019], false],
  [{ land: 'DE', 'land.d': 'Germany', year: 2019 }, [{ v: 'DE' }, 2019], true],
  [{ land: null, 'land.d': 'None', year: 2019 }, [{ v: null }, 2019], false],
])('says whether %j designates %j: %s', (context, tuple, expected) => {
  expect(ContextUtil.equalCtxExtend(context, tuple, FIELDS)).toBe(expected);
});

// The text follows the order of the fields, not of the keys, and prefers a display text to the
// value. Keys that are no fields add nothing.
it.each<[DataContext, unknown]>([
  [{ year: 2019, land: 'DE', 'land.d': 'Germany', m: 1 }, 'Germany/2019'],
  [{ land: 'DE', _context_row_number: 3, year: 2019 }, 'DE/2019'],
  [{ year: 0, land: 'DE' }, 'DE'],
  [{}, null],
])('gives %j the text %j', (context, expected) => {
  expect(ContextUtil.getDisplayValueOfContext(context, FIELDS)).toBe(expected);
});

it('takes the parameters of the most specific match, unless an entry for all comes later', () => {
  // Each entry's paras is its index, so the expected numbers name the winner: 0 for one, 1 for
  // two, 3 for all.
  const [one, two, other, all] = [{ a: 1 }, { a: 1, b: 2 }, { a: 2 }, undefined].map(
    (ctx, paras) => ({ ctx, paras }),
  );
  const lists = [[two, one], [one, two], [all, one], [one, all], [other]];
  expect(lists.map((infos) => ContextUtil.getContextInfo({ a: 1, b: 2 }, infos))).toEqual([
    1,
    1,
    0,
    3,
    undefined,
  ]);
});

it('finds rows by a context with their keys in order, and by their header', () => {
  const table = { _fields: FIELDS, _data: [{ val: ['FR', 2019] }, { val: ['DE', 2019] }] };
  const contexts = [
    { land: 'DE', year: '2019' },
    { year: 2019, land: 'DE' },
  ];

  // Here, unlike in equalCtxExtend, "2019" finds the number 2019, but the same pair with its keys
  // in another order finds nothing.
  expect(
    contexts.map((context) => ContextUtil.getHighlightContextIndexOfAxes(table, context)),
  ).toEqual([1, -1]);
  expect(
    ContextUtil.getContextObjByFieldsArray([[['x']], [['y'], ['land'], ['DE']]], ['land']),
  ).toEqual({ land: 'DE' });
});

it('drops keys from a context and from the list that names them', () => {
  const dropped = ['a', 'c'];
  // The list passed in is changed too: "a" was found and leaves it, "c" was not and stays. Callers
  // must not share that list.
  expect([ContextUtil.filterDimensionContext(dropped, { a: 1, b: 2 }), dropped]).toEqual([
    { b: 2 },
    ['c'],
  ]);
});
