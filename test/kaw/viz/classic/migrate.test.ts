/*
 * Checks the step that lifts saved chart settings from version 4.0.12 to 4.0.13. Records of that
 * version get the new number whatever their type, but only donuts have properties moved or emptied
 * out. Anything else comes back as it went in.
 */
import { expect, it } from 'vitest';
import MigrationTool from '../../../../src/kaw/viz/classic/migrate/MigrationTool.ts';

it('moves the highlighting of an old donut, and removes what holds nothing', () => {
  const saved = {
    type: 'info/donut',
    version: '4.0.12.7',
    properties: {
      plotArea: { highlightIndex: 2, centerName: 'Sum', contextInfos: [{}, { a: 1 }], gap: 0 },
      legend: { title: {} },
      since: new Date(0),
    },
  };

  // The legend goes because nothing is left in it once its empty title is removed. A gap of 0, a
  // date and the empty object inside the list all count as content and stay.
  expect(MigrationTool.migrate(saved)).toEqual({
    ...saved,
    version: '4.0.13',
    properties: {
      plotArea: {
        gap: 0,
        highlight: { highlightIndex: 2, centerName: 'Sum', contextInfos: [{}, { a: 1 }] },
      },
      since: new Date(0),
    },
  });
});

it.each([
  ['a value of 0', { plotArea: { highlightIndex: 0 } }],
  [
    'a value whose new place is taken by something else',
    { plotArea: { centerName: 'a', highlight: 'b' } },
  ],
  ['no properties', null],
])('leaves %s as it is', (_, properties) => {
  const record = { type: 'info/donut', version: '4.0.12', properties: properties as object };
  expect(MigrationTool.migrate(record)).toEqual({ ...record, version: '4.0.13' });
});

it('raises the version of other types, and leaves other versions alone', () => {
  const bar = { type: 'viz/bar', version: '4.0.12', properties: { legend: {} } };
  const old = { type: 'info/donut', properties: { legend: {} } };

  expect(MigrationTool.migrate(bar)).toEqual({ ...bar, version: '4.0.13' });
  // A record without a version isn't copied: the same object returns, with its empty legend still
  // in place.
  expect(MigrationTool.migrate(old)).toBe(old);
  expect(old.properties).toEqual({ legend: {} });
  expect(MigrationTool.migrate(null)).toBeNull();
});
