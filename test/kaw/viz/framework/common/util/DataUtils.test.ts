/*
 * Tests the helpers that turn data tuples into contexts, display texts and domains. Field metadata
 * decides the outcome: it supplies names for members, marks hidden fields and tells where the
 * measure names stand.
 */
import { expect, it } from 'vitest';
import type { FieldMetadata } from '../../../../../../src/kaw/viz/framework/chartmodel/types.ts';
import DataUtils from '../../../../../../src/kaw/viz/framework/common/util/DataUtils.ts';

const NAMES: FieldMetadata = { id: 'measureNames', values: [{ id: 'm', name: 'Sales' }] };

it.each([
  [{ v: 1 }, { f: 1, 'f.d': undefined }],
  [
    { v: 1, parsedValue: 0 },
    { f: 1, 'f.parsedValue': 0 },
  ],
  [
    { v: 1, d: '', parsedValue: 2 },
    { f: 1, 'f.d': '', 'f.parsedValue': 2 },
  ],
])('writes the member %j into a context', (member, expected) => {
  const context = {};
  DataUtils.setContextValue(context, 'f', member);
  // The strict comparison tells a key set to undefined from a missing one: "f.d" appears in the
  // first row but not in the second.
  expect(context).toStrictEqual(expected);
});

it('writes a field of any name', () => {
  const context = {};
  // A plain assignment to this name would meet the inherited setter and create no property of its
  // own.
  DataUtils.setContextValue(context, '__proto__', 1);
  expect(Object.entries(context)).toEqual([['__proto__', 1]]);
});

it('gives a tuple its texts, without those of hidden fields', () => {
  const metaData = [NAMES, { id: 'a', hidden: true }, { id: 'b' }, { id: 'c' }, { id: 'd' }];
  const tuple = ['m', 'secret', null, { v: 0 }, { d: 'text' }];

  expect(DataUtils.getDisplayTextsConverter(metaData)(tuple)).toEqual([
    'Sales',
    'No value',
    0,
    'text',
  ]);
  // With true, hidden fields are kept and members give their v instead of their d, so { d: 'text'
  // } yields undefined.
  expect(
    DataUtils.getDisplayTextsConverter(DataUtils.buildMetaDataInfo({ metaData }))(tuple, true),
  ).toEqual(['Sales', 'secret', 'No value', 0, undefined]);
  expect(DataUtils.getDomainArray(['m', 'n'], [NAMES])).toEqual([['Sales'], ['n']]);
});

// The measure name is needless only if a visible field stands beside it and the rows share one
// measure; 1 is its position among the fields.
it.each([
  [{ id: 'a' }, ['m', 'm'], 1],
  [{ id: 'a' }, ['m', 'n'], -1],
  [{ id: 'a' }, [], -1],
  [{ id: 'a', hidden: true }, ['m'], -1],
])('finds beside %j with the measures %j a needless name at %i', (field, measures, mndIndex) => {
  const rows = measures.map((measure) => ['x', measure]);
  expect(DataUtils.checkMndStatus([field, NAMES], rows)).toEqual({
    isOnlyOneMndValue: mndIndex >= 0,
    mndIndex,
  });
});
