/*
 * Builds chart models over a time axis from small tables and compares their values, contexts and
 * points with results worked out by hand. A table goes with bindings and options into modelOf, or
 * into managerOf where a range filter has to act first, and valuesOf and contextsOf read the
 * finished model. Several cases share one table and change only the chart type or the options, so
 * an edit to that table moves many expected values at once.
 */
import { expect, it } from 'vitest';
import TimeBulletBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/TimeBulletBindings.ts';
import TimeYBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/TimeYBindings.ts';
import PropertyManager from '../../../../../src/kaw/viz/framework/property/PropertyManager.ts';
import {
  catchErrors,
  contextsOf,
  managerOf,
  modelOf,
  table,
  valuesOf,
} from '../../../../support/dataModels.ts';

const DAY = { id: 'day', dataType: 'Date' };
/**
 * With UTC the expected times can be written with Date.UTC and hold in whatever time zone the
 * machine runs.
 */
const UTC = { showAsUTC: true, dataTimeLevel: 'month' };
const LINE = { type: 'timeseries_line', family: 'ty', feeds: TimeYBindings, options: UTC };
const STACKED = { ...LINE, type: 'timeseries_stacked_column' };
const BINDINGS = { color: ['c'], valueAxis: ['m'], timeAxis: ['day'] };
/**
 * The rows stand out of order and mix a text with a display value, milliseconds, a null measure
 * and a cell without a time.
 */
const MONTHS = table(
  [DAY, 'c', '#m'],
  [
    [{ v: '2021-03-15', d: 'March' }, 'a', 3],
    [Date.UTC(2021, 0, 9), 'a', 1],
    ['2021-02-01', 'a', null],
    ['2021-03-02', 'b', 4],
    [{ d: 'never' }, 'b', 5],
  ],
  ['_context_row_number'],
);

it('parses times, cuts them to the level of the axis, and orders each series by them', () => {
  const model = modelOf({ ...LINE, data: MONTHS, bindings: BINDINGS });

  expect(valuesOf(model)).toEqual([[1, 3], [4]]);
  // Index 1 is the March row, first in the table but second in time. The key keeps its raw text,
  // parsedValue is cut from 15 to 1 March, and the row number stays 0.
  expect(contextsOf(model)[1]).toEqual({
    day: '2021-03-15',
    'day.d': 'March',
    'day.parsedValue': Date.UTC(2021, 2),
    c: 'a',
    measureNames: 'm',
    m: 3,
    _context_row_number: 0,
  });
});

// Taken as milliseconds, 2020 would fall in January 1970 instead of opening the year 2020.
it('reads a number of four digits as a year, and leaves it a number', () => {
  const data = table([DAY, 'c', '#m'], [[2020, 'a', 1]]);
  const model = modelOf({ ...LINE, data, bindings: BINDINGS });

  expect(contextsOf(model)[0]).toMatchObject({ day: 2020, 'day.parsedValue': Date.UTC(2020, 0) });
});

// Series a has a null in February. By default that row vanishes and two points remain; with
// breakOnEmptyMeasure the second of the two carries the break, and with allowEmptyMeasure the null
// stays as an ignored point between its neighbours.
it.each([
  [{ breakOnEmptyMeasure: true }, ['', 'break']],
  [{ allowEmptyMeasure: true }, ['', 'ignore', '']],
  [{}, ['', '']],
])('treats a row without a value as %j say', (options, expected) => {
  const model = modelOf({
    ...LINE,
    data: MONTHS,
    bindings: BINDINGS,
    options: { ...UTC, ...options },
  });
  expect(
    model
      .getDataPoints(-1, 0)
      .map((point) => (point.ignore ? 'ignore' : point._break ? 'break' : '')),
  ).toEqual(expected);
});

it('groups stacked times by period, in the order of time', () => {
  const model = modelOf({ ...STACKED, data: MONTHS, bindings: BINDINGS });
  // February keeps its place although its only value is null, so its sum is 0. The 15th and the
  // 2nd of March fall into one period, hence 3 + 4 = 7.
  expect([valuesOf(model), model.valueAxis!().categorySum]).toEqual([
    [
      [1, '-', 3],
      ['-', '-', 4],
    ],
    [1, 0, 7],
  ]);
});

it.each([
  [LINE, [[3], [4]], []],
  [
    STACKED,
    [
      ['-', '-', 3],
      ['-', '-', 4],
    ],
    [2],
  ],
])(
  'shows of $type only what lies between the ends of the axis, until they are gone',
  (chart, expected, rangeIndex) => {
    const manager = managerOf({ ...chart, data: MONTHS, bindings: BINDINGS });
    // The rebuild flag is set before buildContext, so that the addresses checked below belong to
    // the filtered points.
    const show = (start: string) => {
      const model = manager.filterDataModel(
        [{ feed: 'timeAxis', start, end: 'auto' }],
        new PropertyManager(),
      );
      model.setRebuildAddr(true);
      model.buildContext();
      return model;
    };
    const all = valuesOf(show('auto'));
    const model = show('2021-03-20');

    // March stays although its rows are dated before the 20th, because the level is the month. A
    // line drops the earlier points, while a stack keeps their places as '-' and names the
    // remaining index, 2.
    expect([valuesOf(model), model._rangeIndex]).toEqual([expected, rangeIndex]);
    expect(model.getDataPoints()[0].address()).toEqual([expected[0].length - 1, 0]);
    expect(valuesOf(show('auto'))).toEqual(all);
  },
);

it.each([
  [false, 1],
  [true, 0],
])(
  'drops a row that has no date; with skipDateChecking %s it is logged %i times',
  (skipDateChecking, count) => {
    // The errors are caught before the model is built, since the bad month 13 is reported during
    // the build.
    const errors = catchErrors();
    const data = table(
      [DAY, '#m'],
      [
        ['2021-13-01', 1],
        ['2021-12-01', 2],
      ],
    );
    const model = modelOf({
      ...LINE,
      data,
      bindings: { timeAxis: ['day'], valueAxis: ['m'] },
      options: { skipDateChecking },
    });
    expect([valuesOf(model), errors.mock.calls.length]).toEqual([[[2]], count]);
  },
);

it('leaves a fiscal period that its year lacks out of all columns, the context among them', () => {
  const period = { ...DAY, timeUnitType: 'fiscalyearperiod' };
  const data = table(
    [period, '#m', 'note'],
    [
      ['2020014', 1, 'x'],
      ['2020002', 2, 'y'],
    ],
    ['note', '_context_row_number'],
  );
  const options = { fiscalObj: new PropertyManager() };
  const model = modelOf({
    ...LINE,
    data,
    bindings: { timeAxis: ['day'], valueAxis: ['m'] },
    options,
  });
  // Period 14 does not exist, so row 0 has to go from each column alike. If only the time column
  // shrank, period 2 would be paired with the note 'x'.
  expect(contextsOf(model)).toMatchObject([
    { day: 2020002, m: 2, note: 'y', _context_row_number: 1 },
  ]);
});

it('gives a bullet chart over time an item for every row', () => {
  const data = table(
    [DAY, '#a', '#b', '#goal'],
    [
      [2, 1, 2, 9],
      [1, 3, 4, 8],
    ],
  );
  const bindings = { timeAxis: ['day'], actualValues: ['a', 'b'], targetValues: ['goal'] };
  const model = modelOf({
    type: 'timeseries_bullet',
    family: 'tBullet',
    feeds: TimeBulletBindings,
    data,
    bindings,
  });

  // Time 1 comes before time 2, which turns a into 3, 1 and b into 4, 2. The maximum of 9 comes
  // from the target, above the largest actual value, 4.
  expect([valuesOf(model, 'actualValues'), model.actualValues!().maxValue]).toEqual([
    [
      [3, 1],
      [4, 2],
    ],
    9,
  ]);
  expect(contextsOf(model)[0]).toEqual({ day: 1, 'day.parsedValue': 1, a: 3, goal: 8 });
});
