/*
 * Checks how registered functions are looked up, and how a time window is cut to the level of its
 * data. The three factories rank their entries differently, so the order of the register calls in
 * each test is part of what is tested. The mocks are compared by identity and never called.
 */
import { expect, it, vi } from 'vitest';
import { PropertyManager } from '../../../../../src/kaw/viz/framework/property/PropertyManager.ts';
import ScaleDataParseFactory from '../../../../../src/kaw/viz/framework/scale/ScaleDataParseFactory.ts';
import ScalePostFactory from '../../../../../src/kaw/viz/framework/scale/ScalePostFactory.ts';
import ScaleRoleTypeMapFactory from '../../../../../src/kaw/viz/framework/scale/ScaleRoleTypeMapFactory.ts';
import ScaleUtil from '../../../../../src/kaw/viz/framework/scale/ScaleUtil.ts';

const [first, second, third, fourth] = Array.from({ length: 4 }, () => vi.fn());

it('prefers a parser for the chart to a newer one for all charts', () => {
  ScaleDataParseFactory.register(null, 'size', first);
  ScaleDataParseFactory.register('bullet', 'size', second);
  ScaleDataParseFactory.register(null, 'size', third);

  // A parser's chart name has to match just a part of the chart's id. Among parsers for all charts
  // the newest wins, so third replaces first.
  expect(ScaleDataParseFactory.getParseFunc('info/vertical_bullet', 'size')).toBe(second);
  expect(ScaleDataParseFactory.getParseFunc('info/pie', 'size')).toBe(third);
  expect(ScaleDataParseFactory.getParseFunc('info/pie', 'color')).toBeNull();
});

it('prefers the role map of a family to that of a feed, and that to the first for all', () => {
  ScaleRoleTypeMapFactory.register(null, null, first);
  ScaleRoleTypeMapFactory.register('bullet', 'color', third);
  ScaleRoleTypeMapFactory.register(null, 'color', second);
  ScaleRoleTypeMapFactory.register('bullet', 'color', fourth);
  ScaleRoleTypeMapFactory.register('bullet', null, fourth);
  ScaleRoleTypeMapFactory.register(null, null, fourth);

  // Here the earliest registration wins, so the later fourth never shows. Families are compared
  // whole: 'tbullet' does not match 'bullet' and falls to the map of the feed. An entry with a
  // family but no feed does not outrank the one for all.
  expect(ScaleRoleTypeMapFactory.get('bullet', 'color')).toBe(third);
  expect(ScaleRoleTypeMapFactory.get('tbullet', 'color')).toBe(second);
  expect(ScaleRoleTypeMapFactory.get('bullet', 'size')).toBe(first);
});

it('takes the newest post-processor that names the chart', () => {
  ScalePostFactory.register('bar', first);
  ScalePostFactory.register('stacked', second);
  ScalePostFactory.register(null, third);

  // Both names occur in 'stacked_bar', so the later one decides. An entry registered under null
  // serves no chart.
  expect(ScalePostFactory.getPostFunc('info/stacked_bar')).toBe(second);
  expect(ScalePostFactory.getPostFunc('info/pie')).toBeNull();
});

it('cuts the ends of a time window to the level of the data', () => {
  const level = { dataTimeLevel: 'month', showAsUTC: true };
  const setting = { feed: 'timeAxis', start: null, end: '2024-03-15T10:00:00Z' };

  expect(ScaleUtil.truncateScaleOption(level, setting, new PropertyManager())).toEqual({
    feed: 'timeAxis',
    start: 'auto',
    end: Date.UTC(2024, 2),
    allowEqual: true,
  });
});
