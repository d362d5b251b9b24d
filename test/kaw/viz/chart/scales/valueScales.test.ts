/*
 * Checks how value scales map numbers to pixels and how their domains and ticks come about. A
 * scale starts from a raw domain and a pixel range; perfecting it then moves the ends that are not
 * fixed to round steps, and the ticks are read afterwards. The time zone and the registered scale
 * classes are shared state.
 */
import { describe, expect, it, onTestFinished } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import { PercentageValueScale } from '../../../../../src/kaw/viz/chart/scales/PercentageValueScale.ts';
import ScalesFactory from '../../../../../src/kaw/viz/chart/scales/ScalesFactory.ts';
import ScaleTypeHandler from '../../../../../src/kaw/viz/chart/scales/ScaleTypeHandler.ts';
import ScaleUtil from '../../../../../src/kaw/viz/chart/scales/ScaleUtil.ts';
import { ValueScale } from '../../../../../src/kaw/viz/chart/scales/ValueScale.ts';
import ValueScaleUtil from '../../../../../src/kaw/viz/chart/scales/ValueScaleUtil.ts';

/**
 * The flags in fixed stand for the lower and the upper end; a fixed end keeps its number while the
 * other one may move.
 */
function perfected(domain: number[], length: number, fixed?: boolean[]): ValueScale {
  const scale = new ValueScale(domain, [0, length], fixed);
  ValueScaleUtil.perfectTicks(scale);
  return scale;
}

it('maps both ways, anew after each change', () => {
  const scale = new ValueScale([0, 50], [100, 0]);
  expect([scale.scale(10), scale.invert(80)]).toEqual([80, 10]);
  // The text '20' is read as a number, and values outside the domain are not clamped: 100 - 20 *
  // 10 = -100.
  expect(scale.setDomain([0, 10]).scale('20')).toBe(-100);
  expect(scale.setDomain([5, 5]).scale(5)).toBe(100);
});

it('maps shares of a total', () => {
  const scale = new PercentageValueScale([0, 1]);
  // A share needs the sign of its total: -20 of -80 is 0.25, but -20 of 80 is 0. A total of 0
  // gives 0 instead of NaN.
  expect([
    scale.total(-80).scale(-20),
    scale.total(80).scale(-20),
    scale.total(0).scale(0),
  ]).toEqual([0.25, 0, 0]);
});

describe('ticks', () => {
  it.each([
    [[3, 97], 400, undefined, [0, 20, 40, 60, 80, 100]],
    [[-12, 47], 200, undefined, [-20, 0, 20, 40, 60]],
    [[97, 3], 100, undefined, [0, 50, 100]],
    [[0.1, 0.3], 100, undefined, [0.1, 0.2, 0.3]],
    [[1e-9, 5e-9], 300, undefined, [1e-9, 2e-9, 3e-9, 4e-9, 5e-9]],
    [[0, 2.7e22], 200, undefined, [0, 1e22, 2e22, 3e22]],
    [[3, 97], 400, [true, false], [3, 20, 40, 60, 80, 100]],
    [[3, 97], 400, [true, true], [3, 20, 40, 60, 80, 97]],
    [[5, 5], 400, undefined, []],
  ])('of %j on %d pixels, fixed at %j', (domain, length, fixed, ticks) => {
    // The exact comparison also rules out rounding noise, such as 0.30000000000000004 for three
    // steps of 0.1.
    expect(ValueScaleUtil.getTicks(perfected(domain, length, fixed))).toEqual(ticks);
  });

  it.each([
    [13.3, 1],
    [13.4, 2],
    [28.5, 2],
    [28.6, 5],
    [66.6, 5],
    [66.7, 10],
  ])('for ten parts of %d lie %d apart', (span, step) => {
    // The step changes where both candidates miss ten parts by the same amount: a span of 13.33
    // has 13.33 parts of 1 or 6.67 parts of 2, each 3.33 off.
    expect(new ValueScale([0, span]).ticks(10)[1]).toBe(step);
  });

  it.each([
    [[0, 100], 10, true, 1],
    [[0, 100], 250, true, 4],
    [[0, 3], 500, false, 3],
    [[0, 1], 400, false, 2],
  ])('of %j on %d pixels (decimals: %s) are about %d', (domain, length, decimals, count) => {
    expect(
      ScaleUtil.getRoughTickNum(new ValueScale(domain, [length, 0]).setAllowDecimals(decimals)),
    ).toBe(count);
  });

  it('of two axes meet at zero, unless one does not reach it', () => {
    const [a, b, above] = [
      perfected([-20, 100], 500),
      perfected([0, 30], 200),
      perfected([10, 100], 800),
    ];
    ValueScaleUtil.syncTicks(a, above);
    ValueScaleUtil.syncTicks(a, b);

    // Zero is the second of seven ticks on a. To match it, b grows from 0..30 to -10..50 in steps
    // of 10, while the scale from 10 to 100 neither changes nor affects a.
    expect([a, b, above].map((scale) => scale.getDomain())).toEqual([
      [-20, 100],
      [-10, 50],
      [10, 100],
    ]);
    expect([b.tickNum, b.getTickHint()]).toEqual([7, 6]);
  });

  it.each([
    [
      '2024-03-25T12:00+01:00',
      '2024-04-04T12:00+02:00',
      300,
      '2024-03-25T00:00+01:00',
      '2024-04-06T00:00+02:00',
      4,
      4,
    ],
    [
      '2024-01-01T08:30+01:00',
      '2024-01-01T11:10+01:00',
      100,
      '2024-01-01T08:00+01:00',
      '2024-01-01T12:00+01:00',
      2,
      4,
    ],
    [
      '2024-01-31T08:00+01:00',
      '2024-08-31T08:00+02:00',
      400,
      '2024-01-01T00:00+01:00',
      '2024-09-01T00:00+02:00',
      5,
      2,
    ],
    [
      '2018-06-01T08:00+02:00',
      '2023-02-01T08:00+01:00',
      300,
      '2018-01-01T00:00+01:00',
      '2024-01-01T00:00+01:00',
      4,
      2,
    ],
  ])('from %s to %s lie whole calendar units apart', (from, to, length, start, end, count, gap) => {
    const zone = Localization.getTimezone();
    // Registered before the zone is changed, so the former one comes back even when an expectation
    // fails.
    onTestFinished(() => Localization.setTimezone(zone));
    Localization.setTimezone('Europe/Berlin');
    const scale = new ValueScale([from, to].map(Date.parse), [0, length]);
    ValueScaleUtil.perfectTimeTicks(scale);

    // In the first row the clocks go forward on 31 March, so one day has 23 hours. Steps of 4 days
    // from 25 March must still end at midnight on 6 April, which multiples of 24 hours would miss.
    expect(scale.getDomain()).toEqual([start, end].map(Date.parse));
    expect([scale.tickNum, scale.timeUnitGap]).toEqual([count, gap]);
  });
});

it.each([
  [{ min: 50, max: 10 }, [20, 80], [false, false]],
  [{ min: 'auto', max: 10 }, [20, 10], [false, true]],
  [{ min: null, max: '90' }, [0, 90], [true, true]],
  [{ minMax: {} }, [0, 1], [false, false]],
  [{ minMax: {}, allowZeroMinMax: true }, [0, 0], [false, false]],
])('creates a scale over 20 to 80 with %j', (settings, domain, fixed) => {
  const scale = ValueScaleUtil.generateValueScale(
    {},
    { minMax: { min: 20, max: 80 }, ...settings },
  );
  // Limits that contradict each other, 50 and 10, are both dropped, but beside an automatic
  // minimum the 10 stays although it lies below 20. Null counts as 0, and an empty extent gives 0
  // to 1 unless zero is allowed.
  expect([scale.getDomain(), scale.getDomainFixed()]).toEqual([domain, fixed]);
});

it('takes the class of a chart type before a newer general one', () => {
  ScalesFactory.register('shares', 'value', PercentageValueScale);
  // The general class comes second, so a lookup that took the newest entry would return the wrong
  // class for shares.
  ScalesFactory.register(null, 'value', ValueScale);

  expect(ValueScaleUtil.generateValueScale({}, { type: 'shares' })).toBeInstanceOf(
    PercentageValueScale,
  );
  expect(ScalesFactory.getScale('other', 'value')).toBe(ValueScale);
  expect(ScalesFactory.getScale('shares', 'unknown')).toBeNull();
});

it.each([
  [[20, 90], 0, 30, [0, 100]],
  [[0, 100], 0, 200, [0, 200]],
  [[-90, -10], 30, 30, [-100, 0]],
  [[-40, 200], 20, 40, [-60, 240]],
  [[-50, 50], 50, 150, [-75, 125]],
])('makes room in %j for labels of %d and %d pixels', (domain, below, above, widened) => {
  const boxes = [below, above].map((height) => ({ width: 1, height }));
  // -40 to 200 is 240 units on the 240 pixels that the labels leave free, so 20 and 40 pixels add
  // as many units. Labels count for at most half the length: 200 of 300 pixels act as 150, which
  // doubles 0 to 100.
  expect(ValueScaleUtil.extendDomainForDataLabel(domain, [0, 300], boxes, false)).toEqual(widened);
});

it('finds the reach of nested values, past missing ones', () => {
  const values = [[5, -3, undefined, 'x', 2], [4, -6], []];
  const data = { values: { valueAxis: values, valueAxis2: -2 }, range: undefined };
  ValueScaleUtil.prepareValueScaleData(data, 'layout');
  const running = [0, 0];
  ScaleTypeHandler.accumulateStackExtent([10, null, -5], running);

  // Positive and negative values stack apart: 5 + 2 gives 7, and -6 is the lowest sum. The plain
  // extent below looks at single values and so stops at 5.
  expect(data.range).toEqual({ valueAxis: [-6, 7], valueAxis2: [-2, 0] });
  expect(ScaleTypeHandler.getValueExtent(values)).toEqual({ min: -6, max: 5 });
  expect(running).toEqual([-5, 5]);
});
