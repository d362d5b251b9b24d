/*
 * Checks the services that work on feeds and properties without drawing a chart: suggesting and
 * switching feeds, validating them, turning them into bindings, and merging properties. Feeds are
 * written as strings of field ids, which the helpers expand into the services' format and fold
 * back for comparison. The engine has to be started once before the first test.
 */
import { beforeAll, expect, it } from 'vitest';
import startEngine from '../../../../src/kaw/viz/startEngine.ts';
import type { Feeds, Field } from '../../../../src/kaw/viz/vizservices/common/feed/types.ts';
import BindingService from '../../../../src/kaw/viz/vizservices/service/binding/BindingService.ts';
import BVRService from '../../../../src/kaw/viz/vizservices/service/bvr/BVRService.ts';
import FeedService from '../../../../src/kaw/viz/vizservices/service/feed/FeedService.ts';
import PropertyService from '../../../../src/kaw/viz/vizservices/service/property/PropertyService.ts';

const COLUMN = 'info/column';

/** "d1" is a dimension and "m1" a measure. */
function fields(ids: string): Field[] {
  // The first letter of an id decides its type, and case matters: "m1" is a measure, while "MND"
  // starts with a capital and gets a type of its own.
  const types: Record<string, string> = { d: 'Dimension', m: 'Measure', M: 'MND' };
  return ids.split(' ').map((id) => ({ id, type: types[id[0]] }));
}

function feeds(byId: Record<string, string>): Feeds {
  return Object.entries(byId).map(([id, ids]) => ({ id, values: fields(ids) }));
}

/**
 * The inverse of feeds, except that a feed without values is dropped. The expected tables can
 * therefore leave out what stays empty, but they do pin the order of the fields within a feed.
 */
function summaryOf({ feedItems }: { feedItems: Feeds }) {
  const fed = feedItems.filter(({ values }) => values.length > 0);
  return Object.fromEntries(
    fed.map(({ id, values }) => [id, values.map((one) => one.id).join(' ')]),
  );
}

beforeAll(startEngine);

// The third column holds only what differs from the first, so {} means that the suggestion leaves
// the feeds as they are. In the last row d1 and d2 go to the category axis and the third
// dimension, d3, overflows to the color.
it.each<[Record<string, string>, string, Record<string, string>]>([
  [{ categoryAxis: 'd1', valueAxis: 'm1' }, 'MND', { color: 'MND' }],
  [{ categoryAxis: 'd1', color: 'd2', valueAxis: 'm1 m2' }, 'MND', { color: 'd2 MND' }],
  [{ categoryAxis: 'd1', color: 'd2', valueAxis: 'm1' }, 'MND', {}],
  [{ categoryAxis: 'MND', valueAxis: 'm1' }, 'MND', {}],
  [{}, 'm1 m2', { categoryAxis: 'MND', valueAxis: 'm1 m2' }],
  [{}, 'd1 m1 d2 d3', { categoryAxis: 'd1 d2', color: 'd3', valueAxis: 'm1' }],
])('suggests for %j and "%s"', (given, added, changed) => {
  const suggested = BVRService.suggestFeeds(COLUMN, feeds(given), fields(added));
  expect(summaryOf(suggested)).toEqual({ ...given, ...changed });
});

// Reads as chart type, its feeds, new type, expected feeds. In the third row the category axis is
// empty, so d2, the last field of the color, moves there and d1 stays.
it.each<[string, Record<string, string>, string, Record<string, string>]>([
  [COLUMN, { categoryAxis: 'd1', valueAxis: 'm1 m2' }, 'info/pie', { color: 'd1', size: 'm1 m2' }],
  ['info/pie', { color: 'd1', size: 'm1' }, COLUMN, { categoryAxis: 'd1', valueAxis: 'm1' }],
  [
    COLUMN,
    { color: 'd1 d2', valueAxis: 'm1' },
    'info/bar',
    { categoryAxis: 'd2', color: 'd1', valueAxis: 'm1' },
  ],
  [
    COLUMN,
    { categoryAxis: 'd1', color: 'd2', valueAxis: 'm1' },
    'info/waterfall',
    { categoryAxis: 'd1 d2', valueAxis: 'm1' },
  ],
  [
    'info/scatter',
    { color: 'd1', valueAxis: 'm1', valueAxis2: 'm2' },
    'info/combination',
    { categoryAxis: 'd1', valueAxis: 'm1 m2' },
  ],
])('switches from %s with %j to %s', (from, given, to, expected) => {
  expect(summaryOf(BVRService.switchFeeds(from, feeds(given), to))).toEqual(expected);
});

it('refuses a chart type that nobody knows', () => {
  expect(() => BVRService.suggestFeeds('info/spiral', [], [])).toThrow('Invalid Parameter.');
});

// In the second row the first d1 is accepted, while its duplicate and the measure m2 are reported.
// MND may stand on one feed, so its second place, the color, is the incorrect one. A data frame
// with two fields exceeds by 1. The last row has a feed that a column chart does not report by
// name: the result is invalid with empty bindings.
it.each<[Record<string, string>, object]>([
  [{ valueAxis: 'm1' }, { categoryAxis: { missing: 1, allowMND: true } }],
  [{ categoryAxis: 'd1 d1 m2', valueAxis: 'm1' }, { categoryAxis: { incorrect: fields('d1 m2') } }],
  [{ categoryAxis: 'MND', color: 'MND', valueAxis: 'm1' }, { color: { incorrect: fields('MND') } }],
  [{ dataFrame: 'd1 d2', categoryAxis: 'd3', valueAxis: 'm1' }, { dataFrame: { exceed: 1 } }],
  [{ categoryAxis: 'd1', valueAxis: 'm1', size: 'm2' }, {}],
])('finds what is wrong with %j', (given, bindings) => {
  expect(FeedService.validate(COLUMN, feeds(given))).toEqual({
    valid: false,
    results: { bindings },
  });
});

it('binds a flat table by names and a cross table by numbers', () => {
  const given = feeds({ color: 'd2 MND', categoryAxis: 'd1', valueAxis: 'm1 m2' });

  // The flat bindings begin with the color, as the given feeds do, and MND becomes the names of
  // the measures on the value axis.
  expect(BindingService.generateBindings(COLUMN, given, 'FlatTableDataset')[0]).toEqual({
    feed: 'color',
    source: ['d2', { measureNames: ['valueAxis'] }],
  });
  // Here the result has an order of its own, with the value axis first. The dimensions are
  // numbered along it: d1 on the category axis gets 1 and d2 gets 2, although the color was given
  // first.
  expect(BindingService.generateBindings(COLUMN, given, 'CrossTableDataset')).toEqual([
    { feed: 'valueAxis', source: [{ type: 'measureValuesGroup', index: 1 }] },
    { feed: 'categoryAxis', source: [{ type: 'analysisAxis', index: 1 }] },
    {
      feed: 'color',
      source: [{ type: 'analysisAxis', index: 2 }, { type: 'measureNamesDimension' }],
    },
  ]);
});

it('merges groups but not the value of a property, and reaches no prototype', () => {
  const old = { plotArea: { dataPointStyle: { a: 1 }, window: { start: 'x' } } };
  // JSON.parse makes "__proto__" an ordinary own key, which a merge then meets when it walks the
  // keys. In an object literal the same key would set the prototype instead and the test would
  // prove nothing.
  const hostile = JSON.parse('{"__proto__":{"hit":1},"constructor":{"prototype":{"hit":1}}}');
  const added = { plotArea: { dataPointStyle: { b: 2 }, window: { end: 'y' }, odd: 1 } };
  const merged = PropertyService.mergeProperties(COLUMN, old, added, hostile);

  // dataPointStyle is the value of one property, so the later { b: 2 } replaces { a: 1 }, whereas
  // window is a group and ends up with both start and end.
  expect(PropertyService.removeInvalid(COLUMN, merged)).toEqual({
    plotArea: { dataPointStyle: { b: 2 }, window: { start: 'x', end: 'y' } },
  });
  // Merging keeps the unknown key "odd", which removeInvalid has left out above. A fresh object
  // would know "hit" if the merge had written to Object.prototype.
  expect([merged.plotArea.odd, 'hit' in {}]).toEqual([1, false]);
});
