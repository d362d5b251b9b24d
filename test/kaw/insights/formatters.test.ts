/*
 * Checks the functions that turn the data of insight cards into states, texts and navigation
 * parameters. Most cases are tables of input and expected output, with several results gathered
 * into one string or list so that a failure shows them together. The tests of navigation build
 * selection variants and check what is merged into them, and the one for columns reads its rows
 * from a card's model.
 */
import { expect, it, onTestFinished } from 'vitest';
import Localization from '../../../src/kaw/base/i18n/Localization.ts';
import { CardExtension } from '../../../src/kaw/insights/CardExtension.ts';
import kpiStates from '../../../src/kaw/insights/extension/kpiStates.ts';
import kpiTexts from '../../../src/kaw/insights/extension/kpiTexts.ts';
import navigationVariant from '../../../src/kaw/insights/extension/navigationVariant.ts';
import { SelectionVariant } from '../../../src/kaw/qo/navigation/SelectionVariant.ts';
import { ZT5Date } from '../../../src/kaw/ui/core/date/ZT5Date.ts';
import { Card } from '../../../src/kaw/ui/integration/widgets/Card.ts';
import { JSONModel } from '../../../src/kaw/ui/model/json/JSONModel.ts';

// Limits belong to the better side: when minimizing, 10 is still positive and 20 still critical,
// and 20.5 is negative. They may be given as text. A value that is no number ends as critical, and
// undefined gets the state for none. For "Target" without an upper deviation limit, even 1e9 is no
// worse than critical.
it.each([
  [
    'Minimize',
    { toleranceHigh: 10, deviationHigh: '20' },
    [10, 20, 20.5, 'abc', undefined],
    '+~-~?',
  ],
  ['UI.Direction/Maximizing', { deviationLow: 0 }, [0, null, -0.1], '++-'],
  [
    'Target',
    { deviationLow: 20, toleranceLow: 40, toleranceHigh: 60 },
    [19, 20, 40, 60, 1e9],
    '-~++~',
  ],
  ['Target', { toleranceLow: 40 }, [50], '?'],
])('judges by %s with %j', (sImprovementDirection, limits, values, expected) => {
  // One sign for each state lets a whole row of values be compared as a single string.
  const oCriticalityConfigValues = { Positive: '+', Critical: '~', Negative: '-', None: '?' };
  const settings = { sImprovementDirection, oCriticalityConfigValues, ...limits };
  expect(values.map((value) => kpiStates.formatCriticality(value, settings)).join('')).toBe(
    expected,
  );
});

// The difference is held against the limits, which count as reached when equal: 7 - 10 = -3 is
// "Down", whereas 12 - 10 = 2 lies between -3 and 3 and has no trend. Where both limits are met,
// "Up" wins. A value of 0 has no trend.
it.each([
  [10, 10, 0, 0, 'Up'],
  [5, 10, 0, 3, 'Down'],
  [12, 10, -3, 3, undefined],
  [7, 10, -3, 3, 'Down'],
  [0, 10, 0, 0, undefined],
])('finds the trend of %d against %d within %d and %d', (value, reference, down, up, trend) => {
  expect(kpiStates.calculateTrend(value, reference, down, up)).toBe(trend);
});

it.each([
  ['en', '1.2', 'M'],
  ['de', '1,2', 'Mio.'],
])('in %s, a number has its scale beside it and not in it', (language, number, scale) => {
  Localization.setLanguage(language);
  // The language is shared by all tests of this file, so it is reset even if the expectation
  // fails.
  onTestFinished(() => Localization.setLanguage('en'));
  const settings = { NumberOfFractionalDigits: 1 };
  expect(
    [false, true].map((scaleOnly) => kpiTexts.formatShortNumber(1234567, settings, scaleOnly)),
  ).toEqual([number, scale]);
});

it('writes targets, deviations and patterns', () => {
  // The target from the manifest is used where no other is given. A deviation from 0 can't be a
  // percentage and is undefined. Numbers in the pattern are positions in the arguments after it,
  // so 1 is 4000, 0 is '9000' and 2 is the unit.
  expect([
    kpiTexts.formatTargetValue(0, 2500, { NumberOfFractionalDigits: 5 }),
    kpiTexts.formatTargetValue(2e6, undefined, { manifestTarget: 3e6 }),
    kpiTexts.formatTargetValue('abc', 1),
    kpiTexts.formatDeviationPercent(120, '100'),
    kpiTexts.formatDeviationPercent(120, 0),
    kpiTexts.formatShortNumber(12, { percentageAvailable: true }, true),
    kpiTexts.formatNumbersInPattern(
      { scaleFactor: 1000 },
      [1, ' of ', 0, ' ', 2],
      '9000',
      4000,
      'kg',
    ),
  ]).toEqual(['2.50K', '3M', '', '20%', undefined, '%', '4K of 9K kg']);
});

it.each([
  ['202412', 'yearmonth', '2024-12-01'],
  ['20243', 'yearquarter', '2024-07-01'],
  ['202453', 'yearweek', '2024-12-30'],
])('finds the start of %s as a %s', (value, propertyType, day) => {
  // Date.parse reads a bare day as midnight in UTC, so the period has to start there and not in
  // the local zone.
  expect(kpiTexts.parsePeriodDate(value, { propertyType })?.getTime()).toBe(Date.parse(day));
});

it('hands on attributes and filters, but nothing sensitive', () => {
  // "constructor" is inherited by plain objects, so a lookup that doesn't ask for own properties
  // would take it as already present.
  const names = ['Salary', 'Region', 'Passed', 'constructor'];
  const filters = names.map((name) => [
    name,
    { value: new SelectionVariant().addSelectOption(name, 'I', 'EQ', 'filter').toJSONString() },
  ]);
  // "Passed" is already a parameter of the action, so its filter must not be added a second time.
  const part = { actions: [{ parameters: { ibnParams: { Passed: 'filter' } } }] };
  const parameters = { _relevantODataFilters: { value: names }, ...Object.fromEntries(filters) };
  // Frozen, so that an attempt to change the attributes of the caller throws. Region is also a
  // filter, and the value from the row wins.
  const attributes = Object.freeze({ Region: 'row', Salary: 1, __metadata: {} });
  const range = (PropertyName: string, Low: string) => ({
    PropertyName,
    Ranges: [{ Sign: 'I', Option: 'EQ', Low, High: null }],
  });

  const text = navigationVariant.formatNavigationParameters(
    { configuration: { parameters }, header: part, content: part },
    '{"keep":1,"sensitiveProps":{"Salary":true}}',
    attributes,
  );
  // Salary is missing in both its roles, and the list of sensitive names itself isn't handed on
  // either.
  expect(JSON.parse(text)).toEqual({
    keep: 1,
    selectionVariant: {
      Parameters: [],
      SelectOptions: [range('Region', 'row'), range('constructor', 'filter')],
    },
  });
});

it('counts 0 among the values of a column', () => {
  const card = new Card().setModel(
    new JSONModel({ content: { d: { results: [{ n: '5' }, { n: 7 }] } }, value: [{ n: -2 }] }),
  );
  const extension = new CardExtension();
  extension._setCard(card, card._limitedInterface);

  // The least value is 0 although the rows hold 5 and 7. The name of the V4 model switches from
  // content/d/results to value, where -2 lies below 0.
  expect([
    extension.getColumnMinMax('n', 'min'),
    extension.getColumnMinMax('n', 'max'),
    extension.getColumnMinMax('n', 'min', 'kaw.ui.model.odata.v4.ODataModel'),
  ]).toEqual([0, 7, -2]);
  card.destroy();
});

it.each([
  ['single-value', 'string', { Option: 'EQ', Low: '20270501' }, '20270501'],
  ['interval', 'datetime', { Option: 'BT', High: '2027-05-01T23:59:59.999' }, undefined],
])('adds a date to a property that is restricted to %s', (restriction, type, range, passed) => {
  // Months count from 0, so 4 is May.
  const value = { operator: 'DATE', values: [ZT5Date.getInstance(2027, 4, 1)] };
  const [variant, navigation] = [new SelectionVariant(), { ibnParams: {} }];
  navigationVariant.addDateSelectOption(
    value,
    type,
    'Day',
    { 'kaw:filter-restriction': restriction },
    variant,
    navigation,
  );

  expect(variant.getValue('Day')).toMatchObject([range]);
  // A whole day given as an interval does not fit into one parameter, so nothing is passed for it;
  // toEqual treats undefined like a missing key.
  expect(navigation.ibnParams).toEqual({ Day: passed });
});
