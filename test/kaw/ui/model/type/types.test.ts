/*
 * Runs the simple types through tables of values: showing model values, reading user input,
 * refusing what does not fit, and checking constraints. Before each test the language becomes
 * English and messages become their key plus arguments, so the expectations name keys instead of
 * translated sentences. Where a type has a `source` option, values pass through two formats, the
 * one of the model and the one the user sees. The types inside the tables are constructed while
 * the tests are collected, before beforeEach has run; tests for another language set it in their
 * body first.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Formatting from '../../../../../src/kaw/base/i18n/Formatting.ts';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import { FormatException } from '../../../../../src/kaw/ui/model/FormatException.ts';
import { ParseValueException } from '../../../../../src/kaw/ui/model/ParseValueException.ts';
import { SimpleType } from '../../../../../src/kaw/ui/model/SimpleType.ts';
import { BooleanType } from '../../../../../src/kaw/ui/model/type/Boolean.ts';
import { CurrencyType } from '../../../../../src/kaw/ui/model/type/Currency.ts';
import { DateType } from '../../../../../src/kaw/ui/model/type/Date.ts';
import { DateTimeType } from '../../../../../src/kaw/ui/model/type/DateTime.ts';
import { FileSizeType } from '../../../../../src/kaw/ui/model/type/FileSize.ts';
import { FloatType } from '../../../../../src/kaw/ui/model/type/Float.ts';
import { IntegerType } from '../../../../../src/kaw/ui/model/type/Integer.ts';
import { StringType } from '../../../../../src/kaw/ui/model/type/String.ts';
import { TimeType } from '../../../../../src/kaw/ui/model/type/Time.ts';
import { UnitType } from '../../../../../src/kaw/ui/model/type/Unit.ts';
import { ValidateValueException } from '../../../../../src/kaw/ui/model/ValidateValueException.ts';

beforeEach(() => {
  Localization.setLanguage('en');
  // Gives the key followed by its arguments, so a violated minimum of 3 reads 'EnterNumberMin 3'.
  vi.spyOn(SimpleType.prototype, '_getMessage').mockImplementation((key, ...texts) =>
    [key, ...texts].join(' '),
  );
});

const ZONED = "yyyy-MM-dd'T'HH:mm:ssXXX";
/**
 * An empty source makes the model hold strings such as '2026-01-31', while the user sees
 * '31.01.2026'.
 */
const isoDate = { source: {}, pattern: 'dd.MM.yyyy' };
/**
 * Months count from 0, so this is local midnight on 31 January.
 */
const day = new Date(2026, 0, 31);

describe('types', () => {
  // Each row holds the name, the type, the model value, the internal type asked for and the
  // result. An hour of 24 is valid in the model: a mere time wraps to 00:00, but a date with time
  // moves to the next day, 1.2. 00:00. In the zoned row, 24:00 at +01:00 on 31 January is 23:00
  // UTC on the same day, which the UTC option shows. Dates made of zeros count as empty and give
  // null.
  it.each<[string, any, any, string, any]>([
    ['String', new StringType(), 'a', 'string', 'a'],
    ['String', new StringType(), '12', 'int', 12],
    ['String', new StringType(), 'X', 'boolean', true],
    ['Boolean', new BooleanType(), false, 'string', 'false'],
    ['Integer', new IntegerType({ groupingEnabled: true }), 1234, 'string', '1,234'],
    ['Float', new FloatType({ minFractionDigits: 2 }), 1.5, 'string', '1.50'],
    [
      'Float',
      new FloatType({ source: { groupingSeparator: '.', decimalSeparator: ',' } }),
      '1,5',
      'float',
      1.5,
    ],
    ['Float', new FloatType(), null, 'string', null],
    ['FileSize', new FileSizeType(), 2048, 'string', '2 kB'],
    ['Date', new DateType(isoDate), '2026-01-31', 'string', '31.01.2026'],
    ['Date', new DateType({ source: { pattern: 'timestamp' } }), +day, 'object', day],
    ['Time', new TimeType({ pattern: 'HH:mm', source: {} }), '08:05:00', 'string', '08:05'],
    ['Date', new DateType(isoDate), '0000-00-00', 'string', null],
    ['DateTime', new DateTimeType({ source: {} }), '0000-00-00T00:00:00', 'string', null],
    ['Time', new TimeType({ pattern: 'HH:mm', source: {} }), '24:00:00', 'string', '00:00'],
    ['DateTime', new DateTimeType({ pattern: 'd.M. HH:mm' }), day, 'string', '31.1. 00:00'],
    [
      'DateTime',
      new DateTimeType({ pattern: 'd.M. HH:mm', source: {} }),
      '2026-01-31T24:00:00',
      'string',
      '1.2. 00:00',
    ],
    [
      'DateTime',
      new DateTimeType({ pattern: 'd.M. HH:mm', UTC: true, source: { pattern: ZONED } }),
      '2026-01-31T24:00:00+01:00',
      'string',
      '31.1. 23:00',
    ],
    ['Currency', new CurrencyType(), [5, 'EUR'], 'string', '5.00 EUR'],
    ['Unit', new UnitType(), [5, 'length-meter'], 'string', '5 m'],
  ])('show values: %s (%#)', (name, type, value, internalType, expected) => {
    const shown = type.formatValue(value, internalType);
    // Amounts and units are joined by a no-break space, which is replaced so that the table can
    // use plain ones. Results that are not strings, such as dates or numbers, are compared as they
    // are.
    expect(typeof shown === 'string' ? shown.replaceAll('\u00a0', ' ') : shown).toEqual(expected);
    expect(type.getName()).toBe(name);
  });

  it('read dates of the model by the Gregorian calendar, whatever the user sees', () => {
    // The mock lasts only while the type is constructed. That the year still appears as 2569,
    // which is 2026 + 543, shows that the type settles its calendar at construction; the model
    // text keeps the Gregorian year in both directions.
    const calendar = vi.spyOn(Formatting, 'getCalendarType').mockReturnValue('Buddhist');
    const type = new DateType(isoDate);
    calendar.mockRestore();
    expect(type.formatValue('2026-01-31', 'string')).toBe('31.01.2569');
    expect(type.parseValue('31.01.2569', 'string')).toBe('2026-01-31');
  });

  // Rows run from the user's input to the model value. With a source, '1.5' is read by English
  // rules and written back with the model's own separators as '1,5'. The Kuwaiti dinar has three
  // decimals, so '12.500 KWD' is 12.5, and in '1.250M JPY' the point belongs to the scaled number,
  // giving 1250000. Without a measure in the text the code stays undefined, and an empty amount
  // gives null.
  it.each<[any, any, string, any]>([
    [new StringType(), 5, 'int', '5'],
    [new BooleanType(), 'True', 'string', true],
    [new IntegerType(), '1,234', 'string', 1234],
    [new FloatType(), '-1.5', 'string', -1.5],
    [new FloatType(), '', 'string', null],
    [new IntegerType({ emptyString: 0 }), '', 'string', 0],
    [
      new FloatType({ source: { groupingSeparator: '.', decimalSeparator: ',' } }),
      '1.5',
      'string',
      '1,5',
    ],
    [new DateType(isoDate), '31.01.2026', 'string', '2026-01-31'],
    [new DateType({ source: { pattern: 'timestamp' } }), day, 'object', +day],
    [new DateType(isoDate), '', 'string', null],
    [new TimeType({ pattern: 'HH:mm', source: {} }), '24:00', 'string', '00:00:00'],
    [new CurrencyType(), '5.5 USD', 'string', [5.5, 'USD']],
    [new CurrencyType(), '12.500 KWD', 'string', [12.5, 'KWD']],
    [new CurrencyType(), '1.250M JPY', 'string', [1250000, 'JPY']],
    [new CurrencyType({ showMeasure: false }), '5.5', 'string', [5.5, undefined]],
    [new CurrencyType(), '', 'string', [null, undefined]],
  ])('read inputs (%#)', (type, input, internalType, expected) => {
    expect(type.parseValue(input, internalType)).toEqual(expected);
  });

  // A symbol shared by several currencies is settled by the record: 'Rs.500' is INR or LKR
  // depending on which one it already has. A record in EUR has no claim to '$', so that becomes
  // USD, and a code written out, as in '500 USD', beats a record in CAD.
  it.each([
    ['INR', 'Rs.500', 'INR'],
    ['LKR', 'Rs.500', 'LKR'],
    ['CAD', '$500', 'CAD'],
    ['CAD', '500 USD', 'USD'],
    ['EUR', '$500', 'USD'],
    ['CNY', '¥500', 'CNY'],
    ['NOK', '500 kr.', 'NOK'],
    ['MDL', '500 lei', 'MDL'],
  ])('for a record in %s, %s are %s', (used, text, code) => {
    // The third argument holds the current values of the record, amount and code; the amount is
    // replaced by the parsed 500.
    expect(new CurrencyType().parseValue(text, 'string', [1, used])).toEqual([500, code]);
  });

  it('its own text is read where a language writes US dollars as "$ US"', () => {
    Localization.setLanguage('fr-CA');
    // The comma is the decimal separator here, and the letters after the dollar sign have to be
    // read as part of the symbol.
    expect(new CurrencyType().parseValue('41,00 $ US', 'string', [1, 'USD'])).toEqual([41, 'USD']);
  });

  it.each<[string, string, unknown]>([
    ['length-meter', '6 kg', [6, 'mass-kilogram']],
    // points of a text, or pints
    ['length-point', '6 pt', [6, 'length-point']],
    ['length-meter', '6 pt', undefined],
    // thousands or kelvins
    ['length-meter', '6K', undefined],
    ['temperature-kelvin', '6K', [6, 'temperature-kelvin']],
    // minutes or metres
    ['duration-minute', '30 m', undefined],
    ['duration-minute', '2 hr', [2, 'duration-hour']],
    // grams, and no gravity
    ['mass-gram', '6 G', undefined],
    // coulombs and farads have the same letters
    ['temperature-celsius', '36.5 C', [36.5, 'temperature-celsius']],
    ['temperature-celsius', '99F', [99, 'temperature-fahrenheit']],
    ['temperature-celsius', '37°', [37, 'temperature-celsius']],
    // pieces, which only the application knows, and no stones
    ['ST', '6 ST', [6, undefined]],
    ['ST', '6', [6, undefined]],
    ['ST', '6 kg', undefined],
  ])('a record in %s takes %s for %j', (unit, text, expected) => {
    // The unit beside the old amount of 5 decides how an ambiguous abbreviation is read. It does
    // not bind a clear one: '6 kg' turns a record in metres into kilograms.
    const parse = () => new UnitType().parseValue(text, 'string', [5, unit]);
    // A row with undefined as its result means that the input has to be refused; [6, undefined] is
    // different, an accepted number without a known unit.
    expected ? expect(parse()).toEqual(expected) : expect(parse).toThrow('EnterNumber');
  });

  it.each([
    // an hour, a tonne, or a tesla
    ['nb', 'duration-minute', '2 t', 'duration-hour'],
    ['nb', 'mass-kilogram', '2 t', 'mass-tonne'],
    // minutes of a time, or of an angle
    ['ja', 'duration-hour', '2分', 'duration-minute'],
  ])(
    'where a text has several units, in %s too, the kind of %s tells which %s are',
    (language, used, text, unit) => {
      // Replaces the English set by beforeEach, and has to come before the type is created and
      // parses.
      Localization.setLanguage(language);
      expect(new UnitType().parseValue(text, 'string', [5, used])).toEqual([2, unit]);
    },
  );

  it('a Dutch ton is the American one only in a record that has it already', () => {
    Localization.setLanguage('nl');
    const parse = (unit?: string) => new UnitType().parseValue('6 ton', 'string', [5, unit]);
    // Without a unit in the record the amount is kept and the unit stays open. A record in tonnes
    // is neither kept nor switched to the other ton: the input throws.
    expect([parse(), parse('mass-ton')]).toEqual([
      [6, undefined],
      [6, 'mass-ton'],
    ]);
    expect(() => parse('mass-tonne')).toThrow('EnterNumber');
  });

  // The digits '20260231' fit the pattern yyyyMMdd, but February has no 31st, so matching the
  // pattern is not enough. A type without a source refuses plain text, and a currency refuses an
  // amount that is not a number.
  it.each<[any, any, string]>([
    [new StringType(), 'a', 'int'],
    [new IntegerType(), 'a', 'string'],
    [new FloatType(), 1, 'boolean'],
    [new DateType(isoDate), '31/01', 'string'],
    [new DateType({ source: { pattern: 'yyyyMMdd' } }), '20260231', 'string'],
    [new DateType(), 'text', 'string'],
    [new CurrencyType(), ['a', 'EUR'], 'string'],
  ])('refuse to show what they do not know (%#)', (type, value, internalType) => {
    expect(() => type.formatValue(value, internalType)).toThrow(FormatException);
  });

  // Short English dates put the month first, so '25/12/2026' fails on month 25, and '9:300' fails
  // on a digit too many. An amount like '12.500 EUR' has more decimals than the currency uses and
  // might mean thousands, so it is refused with an example of the right form, whereas the same
  // digits pass for KWD above.
  it.each<[any, any, string]>([
    [new BooleanType(), 'maybe', 'EnterBoolean'],
    [new IntegerType(), '1.5', 'EnterInt'],
    [new FloatType(), 'a', 'EnterNumber'],
    [new DateType(isoDate), 'x', 'EnterLike'],
    [new DateType({ style: 'short' }), '25/12/2026', 'EnterLike'],
    [new DateTimeType({ style: 'short' }), '2/31/26, 9:30 AM', 'EnterLike'],
    [new DateTimeType({ style: 'short' }), '2/28/26, 9:300', 'EnterLike'],
    [new TimeType(), '230', 'EnterLike'],
    [new CurrencyType(), 'x', 'EnterNumber'],
    // thousands in Iceland and in Germany
    [new CurrencyType(), '28.500 ISK', 'EnterLike 1,234\u00a0ISK'],
    [new CurrencyType(), '12.500 EUR', 'EnterLike 1,234.00\u00a0EUR'],
  ])('say what is wrong with an input (%#)', (type, input, message) => {
    const parse = () => type.parseValue(input, 'string');
    expect(parse).toThrow(ParseValueException);
    // A string given to toThrow only has to occur in the message, so the bare key 'EnterLike' also
    // matches when an example follows it.
    expect(parse).toThrow(message);
  });

  // The last column names the violated constraints. 'ab' breaks two at once, being longer than 1
  // and not beginning with b, so both messages are joined into one text, in the order of the
  // names.
  it.each<[any, any, string, string[]]>([
    [new StringType({}, { minLength: 2 }), 'a', 'EnterTextMinLength 2', ['minLength']],
    [
      new StringType({}, { maxLength: 1, search: /^b/ }),
      'ab',
      'EnterTextMaxLength 1. EnterTextLike.',
      ['maxLength', 'search'],
    ],
    [new IntegerType({}, { minimum: 3 }), 2, 'EnterNumberMin 3', ['minimum']],
    [new FloatType({}, { maximum: 1.5 }), 2, 'EnterNumberMax 1.5', ['maximum']],
    [
      new DateType(isoDate, { minimum: '2026-02-01' }),
      '2026-01-31',
      'EnterNotBefore 01.02.2026',
      ['minimum'],
    ],
    [new CurrencyType({}, { maximum: 5 }), [6, 'EUR'], 'EnterNumberMax 5', ['maximum']],
  ])('check constraints (%#)', (type, value, message, names) => {
    expect(() => type.validateValue(value)).toThrow(new ValidateValueException(message, names));
    // An empty value must not break an upper limit or an earliest date. The pattern leaves room
    // for other errors: a null that fails a minimum length, for instance, does not fail this
    // check.
    expect(() => type.validateValue(Array.isArray(value) ? [null] : null)).not.toThrow(
      /Max|Before/,
    );
  });

  it('follow a change of the language, which leaves texts in the model alone', () => {
    const type = new FloatType({ source: {} });
    Localization.setLanguage('de');
    type._handleLocalizationChange();
    // The model text keeps its point in every language; only the side of the user changes to a
    // comma.
    expect(type.formatValue('1.5', 'string')).toBe('1,5');
    expect(type.parseValue('2,5', 'string')).toBe('2.5');

    Localization.setLanguage('sv');
    type._handleLocalizationChange();
    // Swedish writes the minus sign as U+2212, which has to reach the model as an ordinary hyphen.
    expect(type.parseValue('\u22122,5', 'string')).toBe('-2.5');
  });

  it('keep their options to themselves and join messages', () => {
    const type = new StringType({ a: 1 });
    // Writes into the returned object; the type must have handed out a copy for the next check to
    // hold.
    type.getFormatOptions().a = 2;
    expect(type.getFormatOptions()).toEqual({ a: 1 });
    expect(type.getConstraints()).toEqual({});
    expect(type.getModelFormat().parse('x')).toBe('x');
    // Joining adds the full stop that 'One' lacks and leaves 'two.' alone, while a single message
    // stays unchanged.
    expect(type.combineMessages(['One', 'two.'])).toBe('One. two.');
    expect(type.combineMessages(['One'])).toBe('One');
  });
});
