/*
 * Checks formats whose text depends on the locale, strings that replace those of the locale, and
 * the library as published under its global name. Codes are written with the same signs for each
 * locale; what changes is the output. The locale and the customised strings are shared state of
 * the formatter. A change of locale through setPVL drops customised strings unless it is told to
 * keep them, so the order of these calls matters.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import ObjectPath from '../../../../src/kaw/base/util/ObjectPath.ts';
import DateConstant from '../../../../src/kaw/common/globalization/GlobalizationDateConstant.ts';
import NumericConstant from '../../../../src/kaw/common/globalization/GlobalizationNumericConstant.ts';
import installGlobalization from '../../../../src/kaw/common/globalization/installGlobalization.ts';
import Formats from '../../../../src/kaw/common/globalization/NumericFormatManager.ts';
import namespaces from '../../../../src/kaw/common/globalization/namespaces.ts';
import type FDate from '../../../../src/kaw/common/globalization/numericFormat/FDate.ts';
import FLocalization from '../../../../src/kaw/common/globalization/numericFormat/FLocalization.ts';
import ColorUtil from '../../../../src/kaw/common/globalization/utils/ColorUtil.ts';
import StringUtil from '../../../../src/kaw/common/globalization/utils/StringUtil.ts';
import { UnitAbbreviations } from '../../../../src/kaw/common/globalization/utils/UnitAbbreviations.ts';
import { DateFormat } from '../../../../src/kaw/ui/core/format/DateFormat.ts';
import { Locale } from '../../../../src/kaw/ui/core/Locale.ts';

/** A Sunday. */
const DATE = new Date('2024-03-03T14:07:09Z');
const NUMBER = Formats.DEFAULT_FORMAT_NUMBER;

beforeEach(() => {
  Localization.setTimezone('UTC');
  Formats.setPVL(null);
  Formats.setPVL(null);
});

describe('formats of a locale', () => {
  // In a code the comma groups and the point separates decimals whatever the locale, so '#,##0.00'
  // shows 1234.5 as 1.234,50 in 'de'. A pattern after the default code and a semicolon sets the
  // decimals while the locale's grouping stays: ';0' gives 1.235. Indian locales group by two
  // digits above the first three. Swedish writes its minus as U+2212, but leaves the hyphen in
  // 'ID-5'. Unknown locales give 1,234.5.
  it.each([
    ['en_US', NUMBER, 1234, '1,234'],
    ['en_US', NUMBER, 0.1 + 0.2, '0.3'],
    ['en_US', NUMBER, 1234567890.12, '1,234,567,890.12'],
    ['de_DE', NUMBER, -1234.5, '-1.234,5'],
    ['de_CH', `${NUMBER};0.00`, 1234.5, "1'234.50"],
    ['de', `${NUMBER};0`, 1234.5, '1.235'],
    ['xx_YY', NUMBER, 1234.5, '1,234.5'],
    ['not a locale', NUMBER, 1234.5, '1,234.5'],
    ['en', 'KAW_DEFAULT_CURRENCY_FORMAT', 1234.5, '$1,234.50'],
    ['de', '#,##0.00', 1234.5, '1.234,50'],
    ['fr', '#,##0.0', 2_500_000, '2\u202f500\u202f000,0'],
    ['de', '0.00%', 0.75, '75,00%'],
    ['de', '0.0,,', 2_500_000, '2,5'],
    ['en_IN', NUMBER, 1234567.5, '12,34,567.5'],
    ['hi', '#,##0', 123456789, '12,34,56,789'],
    ['de', 'General', 1.234, '1,234'],
    ['ar', '0.0', -0.5, '\u200e-0.5'],
    ['ar', '#,##0;[Red]-#,##0', -1234, '\u200e-1,234'],
    ['sv', '0', -5, '\u22125'],
    ['sv', '0;-0', -5, '\u22125'],
    ['sv', '"ID"-0', 5, 'ID-5'],
    ['de', 'ddd dd/MM/yyyy mm:ss.0', DATE, 'So. 03.03.2024 07:09,0'],
    ['de', Formats.DEFAULT_FORMAT_BOOLEAN, 'TRUE', 'wahr'],
    ['en', Formats.DEFAULT_FORMAT_BOOLEAN, false, 'false'],
    ['de', Formats.DEFAULT_FORMAT_BOOLEAN, 1, '1'],
  ])('%s: %s shows %s as %s', (locale, code, value, text) => {
    Formats.setPVL(locale);
    expect(Formats.formatToText(value, code)).toBe(text);
  });

  it.each(['en_US', 'de', 'es', 'da', 'hu', 'bg', 'he', 'ja', 'ko', 'vi', 'zh_TW'])(
    'writes the default dates of %s as the framework does',
    (name) => {
      const locale = new Locale(name.replace('_', '-'));
      // Both sides need the same zone and calendar to be comparable; the formatter gets UTC from
      // beforeEach, the framework from here.
      const options = { UTC: true, calendarType: 'Gregorian' } as const;
      Formats.setPVL(name);

      expect(
        [Formats.DEFAULT_FORMAT_SHORT_DATE, Formats.DEFAULT_FORMAT_LONG_DATE].map((code) =>
          Formats.formatToText(DATE, code),
        ),
      ).toEqual(
        (['short', 'full'] as const).map((style) =>
          DateFormat.getDateInstance({ ...options, style }, locale).format(DATE),
        ),
      );
      if (name !== 'zh_TW') {
        // that one names periods of the day, for which codes have only AM and PM
        expect(Formats.formatToText(DATE, Formats.DEFAULT_FORMAT_DATE_TIME)).toBe(
          DateFormat.getDateTimeInstance(options, locale).format(DATE),
        );
        expect(Formats.formatToText(DATE, Formats.DEFAULT_FORMAT_TIME)).toBe(
          DateFormat.getTimeInstance(options, locale).format(DATE),
        );
      }
    },
  );

  it('follows each change of the locale, and keeps its formats while there is none', () => {
    const texts = ['de', 'fr', 'en'].map((locale) => {
      Formats.setPVL(locale);
      return `${Formats.formatToText(DATE, 'dddd MMMM')} ${Formats.formatToText(true, Formats.DEFAULT_FORMAT_BOOLEAN)}`;
    });
    const format = Formats.getFormat('0');
    Formats.setPVL('en');

    expect(texts).toEqual(['Sonntag März wahr', 'dimanche mars vrai', 'Sunday March true']);
    // Setting the locale that is already in force must not throw away parsed formats, so the same
    // object is expected.
    expect(Formats.getFormat('0')).toBe(format);
  });

  it('answers for an exact locale, or along the fallback chain', () => {
    Formats.setPVL('de_LU');

    expect(NumericConstant.getActualLocaleForDefaultNumberFormat()).toBe('de');
    // No argument means the current locale with its fallbacks, here 'de'. A named locale is
    // answered only for itself: 'de_LU' gives null although it falls back to 'de' above.
    expect(
      [undefined, 'de_CH', 'de_LU', 'xx'].map((locale) =>
        NumericConstant.getDisplayThousandSeparator(locale),
      ),
    ).toEqual(['.', "'", null, null]);
    // For an unknown locale the date gives an empty string but the time gives null, so a caller
    // has to expect both.
    expect([
      DateConstant.getDefaultShorDateFormat('xx'),
      DateConstant.getDefaultTimeFormat('xx'),
    ]).toEqual(['', null]);
  });
});

describe('customised strings', () => {
  // The list begins with Monday, so the Sunday in DATE shows the seventh entry.
  const dayStrings = ['1st', '2nd', '3rd', '4th', '5th', '6th', '7th'];

  it('are shown, while codes are read as before, until the locale changes', () => {
    Formats.setPVL('en');
    // The numeric strings are the decimal sign, then the grouping sign; the others separate the
    // parts of a date, then those of a time. Names that are not given, such as March, still come
    // from the locale.
    Formats.setCustomizedLocaleInfo({
      dayStrings,
      numericStrings: [',', ' '],
      dateTimeStrings: ['~', 'h'],
    });

    expect(Formats.formatToText(1234.5, '#,##0.00')).toBe('1 234,50');
    expect(Formats.formatToText(DATE, 'dddd d/M H:mm')).toBe('7th 3~3 14h07');
    expect(Formats.formatToText(DATE, Formats.DEFAULT_FORMAT_LONG_DATE)).toBe('7th, March 3, 2024');
    expect(Formats.formatToText(DATE, Formats.DEFAULT_FORMAT_SHORT_DATE)).toBe('3~3~24');
    expect(Formats.formatToText(DATE, Formats.DEFAULT_FORMAT_TIME)).toMatch(/^2h07h09\sPM$/);

    // The second argument keeps the customised strings across the change; without it, 'fr' below
    // brings back names of its own.
    Formats.setPVL('de', true);
    expect(Formats.formatToText(DATE, 'dddd')).toBe('7th');
    Formats.setPVL('fr');
    expect(Formats.formatToText(DATE, 'dddd')).toBe('dimanche');
  });

  it('lose their names on request', () => {
    const info = { dayStrings, numericStrings: [',', ' '] };
    Formats.setCustomizedLocaleInfo(info, true);

    // The day names are deleted from the caller's own object, while the numeric strings stay in
    // it.
    expect(Object.keys(info)).toEqual(['numericStrings']);
    expect(Formats.formatToText(DATE, 'dddd')).toBe('Sunday');
  });
});

describe('the published library', () => {
  it('joins what is there, and keeps its locale when a second engine installs it', () => {
    // This is set before the installation to show that installing adds to an existing namespace
    // instead of replacing it.
    namespaces.declare('kaw.common.globalization.utils').Own = 1;
    installGlobalization();
    Formats.setPVL('de');
    installGlobalization();
    const library = ObjectPath.get('kaw.common.globalization');

    expect(library.utils.Own).toBe(1);
    expect(library.NumericFormatManager.formatToText(1.5, '0.00')).toBe('1,50');
    expect(new library.numericFormat.FTBoolean().__className).toBe(
      'kaw.common.globalization.numericFormat.FTBoolean',
    );
  });

  it.each([
    ['', 'name required'],
    [1, 'name has to be a string'],
    ['a..b', 'illegal name: a..b'],
    ['a.__proto__', 'illegal name: a.__proto__'],
  ])('refuses to declare %j', (name, message) => {
    expect(() => namespaces.declare(name)).toThrow(message);
  });

  it('lets outside code derive a section with a token of its own', () => {
    installGlobalization();
    const { extend, numericFormat } = ObjectPath.get('kaw.common.globalization');
    const texts = numericFormat.FLocalization.getInstance().getDateDisplayLocaleInfo();

    function Quarter() {}
    Quarter.prototype.parse = () => 1;
    // getMonth counts from 0, so March is 2, and floor(2 / 3) + 1 gives quarter 1.
    Quarter.prototype.display = (section: FDate) => `Q${Math.floor(section.getMonth() / 3) + 1}`;
    function WithQuarters(this: object, ...infos: unknown[]) {
      // Derived is assigned further down, which works because it is read only when an instance is
      // built. The parent constructor is applied without new, which a native class would refuse.
      Derived.superclass.constructor.apply(this, infos);
    }
    WithQuarters.prototype.initializeTokenMap = function () {
      // The parent sets up its own tokens first and q is added to them, so that the separator and
      // yy in the code below are still understood.
      Derived.superclass.initializeTokenMap.call(this);
      this.tok.q = Quarter;
    };
    const Derived = extend(WithQuarters, numericFormat.FDate);
    const format = new numericFormat.FT({ createFDate: () => new Derived(null, texts) });

    expect(format.parse('q/yy').display(DATE)).toBe('Q1/24');
    // The slice skips the quarter token, which comes first; the two letters yy form a single
    // FDateY.
    expect(
      format.o[0].mask.slice(1).map((token: { __className: string }) => token.__className),
    ).toEqual(
      ['FDateSep', 'FDateY'].map((name) => `kaw.common.globalization.numericFormat.${name}`),
    );
  });

  it('keeps the names of the locale in its tables, Monday first', () => {
    Formats.setPVL('de');
    Formats.setCustomizedLocaleInfo({ shortDayStrings: ['1st'] });
    // Makes the tables be built anew for the locale just set. They hold German names even under
    // the key 'en', and the customised '1st' does not enter them.
    FLocalization.resetInstance();

    expect(FLocalization._DayStrings!.en).toMatchObject({ 1: 'Montag', 7: 'Sonntag' });
    expect(FLocalization.getInstance().getDateDisplayLocaleInfo().IMSABBREVDAYNAME1()).toBe('Mo.');
  });

  it('offers its small utilities', () => {
    const units = new UnitAbbreviations();

    expect([255, 0xff8000, Number.NaN].map(ColorUtil.convertToHexString)).toEqual([
      '#0000ff',
      '#ff8000',
      null,
    ]);
    expect(StringUtil.escapeEntities(`<&amp;'>`)).toBe('&lt;&amp;amp;&apos;&gt;');
    // A value that is not a text makes the copy report false, while null in place of a record
    // counts as success.
    expect(
      [{ thousands: 'k' }, { thousands: 'k', millions: 1 }, null].map((record) =>
        units.copyFromObject(record),
      ),
    ).toEqual([true, false, true]);
  });
});
