/*
 * Checks how spreadsheet-style format codes turn numbers, texts and dates into text. A code is
 * split into sections, the value selects one, and that section produces the text and perhaps a
 * colour. Values go through the format helper, or straight to NumericFormatManager where a test
 * needs other flags. Time zone and locale are shared settings, so they are set again before each
 * test.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import NumericFormatManager from '../../../../src/kaw/common/globalization/NumericFormatManager.ts';
import { UniversalDate } from '../../../../src/kaw/ui/core/date/UniversalDate.ts';

/** Tuesday, 14:07:09 in Tokyo. */
const DATE = new Date('2024-03-05T05:07:09.678Z');

/**
 * The third argument lets numeric texts count as numbers, and the fourth asks for the value back
 * when the code is broken; separate tests below cover both.
 */
const format = (value: unknown, code: string) =>
  NumericFormatManager.formatToText(value, code, true, false, typeof value === 'string');

beforeEach(() => {
  Localization.setTimezone('Asia/Tokyo');
  NumericFormatManager.setPVL('en_US');
});

describe('numeric sections', () => {
  // Rounding follows the decimal digits: 1.005 becomes 1.01 although its binary value lies just
  // below, and a text of twenty digits keeps them all. A result of nothing but zeros drops its
  // minus sign. In '0.0, "K"' the comma after the digits divides by 1000, so 12345 shows 12.3.
  // With E, rounding can carry into the exponent, as 9.999e-7 gives 1.00E-06, and '##0.0E+0' steps
  // it by threes.
  it.each([
    ['#,##0.00', 1234, '1,234.00'],
    ['#,##0', -1234567, '-1,234,567'],
    ['0,000', 5, '0,005'],
    ['#.##', 0.5, '.5'],
    ['#.##', 5, '5.'],
    ['.00', 12.5, '12.50'],
    ['??0.??', 1.5, '  1.5 '],
    ['00-00', 1234, '12-34'],
    ['0.x', 3, '3.x'],
    ['$#,##0', -1200, '-$1,200'],
    ['0 days', 3, '3 days'],
    ['0.0, "K"', 12345, '12.3 K'],
    ['0,,,', 12e6, '12'],
    ['?,,', 1234567, '1,234,567'],
    ['0%', 0.285, '29%'],
    ['0.0%', -0.1234, '-12.3%'],
    ['0\\%', 12, '12%'],
    ['0.00', 1.005, '1.01'],
    ['0.00', -0.004, '0.00'],
    ['0.00', 50000000000000, '50000000000000.00'],
    ['#,##0', 1.5e22, '15,000,000,000,000,000,000,000'],
    ['0.0000000000', 1.5e-7, '0.0000001500'],
    ['0.00', '12345678901234567890.125', '12345678901234567890.13'],
    ['0.00', '-99.999', '-100.00'],
    ['0.00', '-0.004', '0.00'],
    ['0', '1e21', '1000000000000000000000'],
    ['0.0', '', '0.0'],
    ['0.0', 'abc', 'abc'],
    ['0.0', Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY],
    ['0.0', null, ''],
    ['0.0', true, 'true'],
    ['0.0', DATE, DATE],
    ['__proto__', 1, ' proto '],
    ['[$€-407] #,##0.00', -1234.5, '-€ 1,234.50'],
    ['#,##0 [$CHF]', 1234, '1,234 CHF'],
    ['_-* #,##0.00_-', 1234.5, ' 1,234.50 '],
    ['[Color10]0', 12, '12'],
    ['0.00E+00', 1234567.891, '1.23E+06'],
    ['0.00E+00', 9.999e-7, '1.00E-06'],
    ['##0.0E+0', -12345, '-12.3E+3'],
    ['0 EUR', 5, '5 EUR'],
  ])('%s shows %s as %j', (code, value, text) => {
    expect(format(value, code)).toBe(text);
  });
});

describe('the choice of a section', () => {
  // Without conditions, the second section receives the absolute value, so -1 under '(0.0)' gives
  // '(1.0)'. Conditions are tried in order: 2 fails both [=1] and [<>2] and reaches '0.0'. A
  // semicolon inside quotes does not split the code.
  it.each([
    ['0.0;(0.0)', [1, 0, -1], ['1.0', '0.0', '(1.0)']],
    ['+0;-0;"a;0"', [1, -1, 0], ['+1', '-1', 'a;0']],
    ['0;;', [1, -1, 0], ['1', '', '']],
    ['0;(0);0;<@>', [-1, 'x', '12'], ['(1)', '<x>', '<12>']],
    ['[>100]0', [-1], ['-1']],
    ['0.0;@', [-1, 'x'], ['-1.0', 'x']],
    ['[>=1000]0.0,"K";0', [1500, 15, -15], ['1.5K', '15', '-15']],
    ['[=1]"one";[<>2]"other";0.0;@', [1, 3, 2], ['one', 'other', '2.0']],
    ['General" pcs";(General)', [1.25, -2], ['1.25 pcs', '(2)']],
  ])('%s shows %j as %j', (code, values, texts) => {
    expect(values.map((value) => format(value, code))).toEqual(texts);
  });

  it('gives the colour of the section used, and leaves none behind', () => {
    const colored = (value: unknown) =>
      NumericFormatManager._format(value, '[Black]0;[RED]0;0', true);

    // The order matters: 'x' and 0 have no colour and each follows a value that had one. Black is
    // the number 0 and must still be reported.
    expect([-2, 'x', 2, 0].map(colored)).toEqual([
      { color: 0xff0000, text: '2' },
      'x',
      { color: 0, text: '2' },
      '0',
    ]);
    expect(NumericFormatManager.formatToText(-2, '0;[Red]0')).toBe('2');
  });

  it.each(['0 "pcs', '0\\', '0;0;0;@;0'])(
    'gives the value back on request for the broken code %s',
    (code) => {
      expect(NumericFormatManager.formatToText(1.4, code, true, true)).toBe(1.4);
      // Without that request, what could be read of the code is still applied, so 1.4 shows as '1'
      // or '1 pcs'.
      expect(NumericFormatManager.formatToText(1.4, code)).toMatch(/^1( pcs)?$/);
    },
  );

  it('converts numeric texts only with the numeric test', () => {
    expect(NumericFormatManager.formatToText('1.25', '0.0')).toBe('1.3');
    expect(NumericFormatManager.formatToText('1.25', '0.0', false)).toBe('1.25');
    expect(NumericFormatManager.formatToText(' ', '0.0')).toBe(' ');
  });
});

describe('date sections', () => {
  // Numbers are days, with 1 as 1 January 1900. The count includes a 29 February 1900 that the
  // calendar lacks, so 59 and 60 both show the 28th and 64 is 4 March. Seconds are rounded unless
  // the code shows fractions, which are cut off: 1.6 gives 02, but 1.999 gives 1.99. Brackets show
  // elapsed time, so 1.5 days are 36:00, and a negative time loses its minus when only zeros are
  // shown.
  it.each([
    ['dd/mm/yyyy hh:mm', DATE, '05/03/2024 14:07'],
    ['yyyy-MM-dd', DATE, '2024-03-05'],
    ['dd.mm.yy', DATE, '05.03.24'],
    ['[$-409]mmm\\-yy;@', new Date('1965-02-28T12:00Z'), 'Feb-65'],
    ['dddd, MMMM d', DATE, 'Tuesday, March 5'],
    ['ddd MMM d "at" h:mm AM/PM', DATE, 'Tue Mar 5 at 2:07 PM'],
    ['h h a/p', DATE, '14 2 PM'],
    ["mm:ss''", DATE, "07:09''"],
    ['ss.0 s.00', DATE, '09.6 9.68'],
    ['yyyy', new Date('0033-06-01T00:00Z'), '0033'],
    ['h am/pm', 0, '12 AM'],
    ['d MMM yyyy', 1, '1 Jan 1900'],
    ['d MMM yyyy', 59, '28 Feb 1900'],
    ['d MMM yyyy', 60, '28 Feb 1900'],
    ['ddd d MMM yyyy', 64, 'Sun 4 Mar 1900'],
    ['yyyy hh:mm:ss', 0.5, '1899 12:00:00'],
    ['mm:ss', 45000 + 1.6 / 86400, '00:02'],
    ['mm:ss.0', 45000 + 1.6 / 86400, '00:01.6'],
    ['s.00', 45000 + 1.999 / 86400, '1.99'],
    ['[h]:mm', 1.5, '36:00'],
    ['[h]:mm:ss', 3599.7 / 86400, '1:00:00'],
    ['[mm] [s]', 0.1, '144 8640'],
    ['[h]:mm', -2.5 / 24, '-2:30'],
    ['mm:ss.0', -12.5 / 86400, '-00:12.5'],
    ['+[m]:ss;-[m]:ss', -12 / 86400, '-0:12'],
    ['[h]:mm', -10 / 86400, '0:00'],
    ['yyyy hh:mm', -0.5, '1899 12:00'],
    ['[x] d', 2, '[x] 2'],
    ['yyyy', 'abc', 'abc'],
  ])('%s shows %s as %j', (code, value, text) => {
    expect(format(value, code)).toBe(text);
  });

  it('shows a calendar date in its calendar', () => {
    expect(format(UniversalDate.getInstance(DATE, 'Persian'), 'd MMMM yyyy')).toBe(
      '15 Esfand 1402',
    );
    expect(format(UniversalDate.getInstance(DATE, 'Buddhist'), 'd/M/yyyy H')).toBe('5/3/2567 14');
  });

  it('shows the year before for a January day of its 53rd week', () => {
    Localization.setLanguage('de');
    const day = (text: string) => UniversalDate.getInstance(new Date(text), 'Gregorian');

    // By the German week rule, 2 January 2021 lies in week 53 of 2020, so yyyy gives 2020; 5
    // January lies in week 1 and keeps its year.
    expect([day('2021-01-02'), day('2021-01-05')].map((date) => format(date, 'yyyy'))).toEqual([
      '2020',
      '2021',
    ]);
  });
});
