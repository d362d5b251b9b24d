/*
 * Formats dates, numbers and units through managers that are shared by the whole module, and
 * checks how locale, time zone and switches alter the texts. A format code goes to the
 * application's formatter first and to the default one when that declines. Unit codes scale a
 * number and add a prefix that depends on the unit system and the language. The locale tests show
 * that formats change at once, whereas listeners wait for the language texts.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import Localization from '../../../../../../src/kaw/base/i18n/Localization.ts';
import { UniversalDate } from '../../../../../../src/kaw/ui/core/date/UniversalDate.ts';
import FormatManager from '../../../../../../src/kaw/viz/framework/common/format/FormatManager.ts';
import UnitFormat from '../../../../../../src/kaw/viz/framework/common/format/UnitFormat.ts';
import XCFormat from '../../../../../../src/kaw/viz/framework/common/format/XCFormat.ts';
import LangManager from '../../../../../../src/kaw/viz/framework/common/lang/LangManager.ts';
import Locale from '../../../../../../src/kaw/viz/framework/common/locale/Locale.ts';

/**
 * Half past eight in the evening in UTC is 05:30 on the next day in Tokyo, so day and hour both
 * reveal the zone that was used.
 */
const DATE = new Date('2024-03-05T20:30:00Z');

// Zone, formatter, locale and switches are shared state that outlives a test, so each test starts
// from the same settings. The language of Localization is not among them.
beforeEach(() => {
  Localization.setTimezone('Asia/Tokyo');
  FormatManager.formatFunc(XCFormat);
  FormatManager.apply('en-US');
  FormatManager.useDefaultFormatter(false);
  UnitFormat.register({ useLatestFormatPrefix: false });
});

describe('FormatManager', () => {
  it.each([
    ['a date', DATE],
    ['a calendar date', UniversalDate.getInstance(DATE, 'Gregorian')],
  ])('shows %s in the configured zone or in UTC, and leaves it as it is', (_, date) => {
    // Only true selects UTC. The repeated false shows that the UTC call leaves nothing behind, and
    // the name of a unit system in the same place does not count as true.
    const texts = [false, true, false, 'MetricUnits'].map((utc) =>
      FormatManager.format(date, 'd HH:mm', utc),
    );

    expect(texts).toEqual(['6 05:30', '5 20:30', '6 05:30', '6 05:30']);
    expect(date.getTime()).toBe(Date.UTC(2024, 2, 5, 20, 30));
  });

  it('shows early dates in UTC on their own day', () => {
    // A text with only a date means midnight in UTC, so even a small shift backwards would show
    // the day before.
    const days = ['1899-06-01', '1900-02-28', '1900-03-01'];

    expect(days.map((day) => FormatManager.format(new Date(day), 'yyyy-MM-dd', true))).toEqual(
      days,
    );
  });

  it('asks the formatter of the application first', () => {
    const locale = vi.fn();
    // A code that the default formatter does not know gives back this marker instead of a text.
    expect(FormatManager.format(DATE, 'Quarter')).toBe('use_default_formatter');

    FormatManager.formatFunc({
      locale,
      // Returning the marker hands the value on to the default formatter, which is how the
      // percentage below still gets its German form.
      format: (_, code) => (code === 'Quarter' ? 'Q1' : 'use_default_formatter'),
    });
    FormatManager.apply('de-DE');

    expect(FormatManager.format(DATE, 'Quarter')).toBe('Q1');
    expect(FormatManager.format(0.1234, FormatManager.getPercentagePattern(1))).toBe('12,3%');
    // The application's formatter is told the locale with an underscore, although it was applied
    // with a hyphen.
    expect(locale).toHaveBeenCalledWith('de_DE');
  });

  it('formats values without a code, with the decimals of a component, once that is switched on', () => {
    const listener = { fn: vi.fn() };
    const settings = { tooltip: { decimalFormatString: '0.00' } };
    const texts = () =>
      ['tooltip', 'dataLabel'].map((id) => UnitFormat.format(1234.5, null, null, id));
    FormatManager.addListener(listener);

    // While the switch is off, the settings of the components have no effect.
    expect(FormatManager.customDefaultFormatter(settings)).toBeUndefined();
    expect(texts()).toEqual(['1234.5', '1234.5']);

    FormatManager.useDefaultFormatter(true);
    // Repeating the switch changes nothing. The listener is expected to hear of it just once in
    // the whole test, so neither this call nor the later changes of locale may notify it.
    FormatManager.useDefaultFormatter(true);
    FormatManager.customDefaultFormatter(settings);

    // The tooltip has a decimal format of its own and pads to two decimals. The data label has
    // none and shows the number as it is, with grouping.
    expect(texts()).toEqual(['1,234.50', '1,234.5']);
    expect([1e-6, 5e-7].map((value) => UnitFormat.format(value))).toEqual([
      '0.000001',
      '0.0000005',
    ]);

    FormatManager.apply('de');
    // Without decimals in the code 1.25 is kept in full, while one decimal rounds it to 1,3.
    expect(['u', '0.0u'].map((code) => UnitFormat.format(1_250_000, code))).toEqual([
      '1,25M',
      '1,3M',
    ]);
    FormatManager.apply('en');
    expect(FormatManager.getDecimalFormatString('dataLabel')).toBeNull();
    expect(listener.fn).toHaveBeenCalledOnce();
    FormatManager.removeListener(listener);
  });

  it.each([
    ['0', '0'],
    [['0', '0%'], '0'],
    [[['0', '0%'], ['#']], '0'],
    [{ cost: '#', sales: ['0', '0%'] }, '0'],
    [{ cost: '#' }, undefined],
    [null, undefined],
  ])('finds the first code of a measure in %j', (format, code) => {
    // A list gives its first code, at any depth. An object is looked up by the key of the measure,
    // so a format for cost alone yields nothing for sales.
    expect(FormatManager.getFirstFormatPattern(format, { key: 'sales' })).toBe(code);
  });
});

describe('UnitFormat', () => {
  // A single u stops at the largest prefix: 1.5e40 leaves 1.5e+16 before the Y, while uu combines
  // two prefixes, 1.5e30 being 1.5 times a million times 1e24. An unknown unit, a text or an
  // infinite number comes back unchanged, and undefined becomes null.
  it.each([
    [1.5e9, '0.0u', '1.5B'],
    [-12345, 'u', '-12.345k'],
    [1000, '0u', '1k'],
    [0, '0u', '0'],
    [0.5, '0.0u', '0.5'],
    [0.0005, '0.0u', '0.5m'],
    [1.5e30, '0.0uu', '1.5MY'],
    [1.5e40, '0.0u', '1.5e+16Y'],
    [1.5e-7, '0.00', '1.50e-7'],
    [5e-7, '0.00%', '0.00%'],
    [12000, '0[ZARN#UNIT]k', '12K'],
    [12000, '0[ZARN#UNIT]x', 12000],
    [12000, '[ZARN#PFIX]~[ZARN#PFIX]0[ZARN#UNIT]K[ZARN#SFIX] pcs[ZARN#SFIX]', '~12K pcs'],
    [2e6, '[ZARN#PFIX]#minus#[ZARN#PFIX]0u', '-2M'],
    ['12000', '0u', '12000'],
    [Number.POSITIVE_INFINITY, '0u', Number.POSITIVE_INFINITY],
    [undefined, '0u', null],
  ])('shows %s under %s as %j', (value, code, text) => {
    // The comparison is strict, so a value that is returned unformatted must also keep its type.
    expect(UnitFormat.format(value, code, 'FinancialUnits')).toBe(text);
  });

  // The letters mean different numbers in different languages: a Spanish B stands for 1e12, and an
  // Indonesian M for 1e9. Where the usual letter would mislead, the unit of the language is
  // written, or the number stays in millions as in 1.250 M.
  it.each([
    ['de', ['-800M', '1,25\u00a0Mrd.', '1,5\u00a0Bio.']],
    ['es', ['-800M', '1.250\u00a0M', '1,5\u00a0B']],
    ['id', ['-800\u00a0jt', '1,25\u00a0M', '1,5\u00a0T']],
    ['tr', ['-800M', '1,25\u00a0Mr', '1,5\u00a0Tn']],
    ['ja', ['-800M', '1.25B', '1.5T']],
  ])('writes no letter that is another number to readers of "%s"', (language, texts) => {
    Localization.setLanguage(language);
    // The shared setup does not reset the language, so it is put back here, even when an
    // expectation fails.
    onTestFinished(() => Localization.setLanguage('en'));
    FormatManager.apply(language);
    onTestFinished(() => FormatManager.apply('en'));

    expect([-8e8, 1.25e9, 1.5e12].map((value) => UnitFormat.format(value, 'u'))).toEqual(texts);
    // Metric prefixes are the same in all these languages.
    expect(UnitFormat.format(1e9, 'u', 'MetricUnits')).toBe('1G');
  });

  it('knows metric units and the standard prefixes of fractions', () => {
    expect(UnitFormat.format(1.5e9, '0.0u', 'MetricUnits')).toBe('1.5G');
    // With the latest prefixes 0.5 becomes 500m under a code with digits, whereas the bare u below
    // leaves fractions as they are.
    expect(UnitFormat.register({ useLatestFormatPrefix: true }).format(0.5, '0u')).toBe('500m');
    expect([0.5, -0.005, 1500].map((value) => UnitFormat.format(value, 'u'))).toEqual([
      '0.5',
      '-0.005',
      '1.5k',
    ]);
  });
});

describe('Locale', () => {
  it('changes formats at once, and tells listeners and caller when the texts are there', () => {
    const heard: string[] = [];
    const listener = { fn: (id: string) => heard.push(id) };
    // Loading the language texts is held back, so the test can look at the state before they
    // arrive.
    const apply = vi.spyOn(LangManager, 'apply').mockImplementation(() => {});
    Locale.addListener(listener).locale('de-DE', () => heard.push('callback'));

    const share = FormatManager.format(0.5, FormatManager.getPercentagePattern(2));
    expect([Locale.locale(), share, heard.length]).toEqual(['de-DE', '50,00%', 0]);

    // The second argument of the held call is what reports the texts as loaded. Calling it
    // notifies the listener first and the caller after it.
    apply.mock.calls[0][1]?.();
    expect(heard).toEqual(['de-DE', 'callback']);
    Locale.removeListener(listener);
    apply.mockRestore();
  });
});
