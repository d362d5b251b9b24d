/*
 * Checks how the classic charts turn numbers, dates and texts into labels, and how they measure
 * and shorten SVG texts. The formatter and its default switch live in the manager and not in a
 * chart, so a test that changes them affects the next one unless the hook below puts them back.
 * The tables pair a value and a pattern with the exact result, mostly for edge cases such as
 * missing values, unknown units and very large numbers.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import FormatManager from '../../../../src/kaw/viz/classic/format/FormatManager.ts';
import UnitFormat from '../../../../src/kaw/viz/classic/format/UnitFormat.ts';
import XCFormat from '../../../../src/kaw/viz/classic/format/XCFormat.ts';
import TextUtils from '../../../../src/kaw/viz/classic/util/TextUtils.ts';
import SharedManager from '../../../../src/kaw/viz/framework/common/format/FormatManager.ts';

describe('formats', () => {
  afterEach(() => {
    FormatManager.formatFunc(XCFormat);
    FormatManager.useDefaultFormatter(false);
  });

  it('leaves texts without a pattern alone, and formats all else as the other charts do', () => {
    FormatManager.useDefaultFormatter(true);

    expect(['2020', '007', ''].map((text) => FormatManager.format(text))).toEqual([
      '2020',
      '007',
      '',
    ]);
    expect([FormatManager.format(2020), FormatManager.format(2020, '0.0')]).toEqual([
      '2,020',
      '2020.0',
    ]);
    expect(FormatManager.format(new Date(), 'Week')).toBe('use_default_formatter');
  });

  it.each([
    [Date.UTC(1900, 1, 28), '59'],
    [Date.UTC(1900, 2, 1), '61'],
    [Date.UTC(1970, 0, 1, 12), '25569.5'],
  ])('gives the date %i the day number %s', (time, number) => {
    // Number() drops the trailing zeros of the pattern, so only the day count is compared. The
    // count jumps from 59 on 28 February 1900 to 61 on 1 March, as in spreadsheets that count a 29
    // February for that year; noon adds half a day.
    expect(String(Number(XCFormat.format(new Date(time), '0.0', true)))).toBe(number);
  });

  it('shares the formatter of the application with the other charts', () => {
    const locale = vi.fn();
    const format = (value: unknown) => (value === 1 ? 'one' : 'use_default_formatter');
    SharedManager.formatFunc({ format, locale });

    // The answer 'use_default_formatter' hands a value back: 1 is taken by the shared formatter,
    // while 2 falls through to the pattern and becomes '2.0'.
    expect([FormatManager.format(1, '0.0'), FormatManager.format(2, '0.0')]).toEqual([
      'one',
      '2.0',
    ]);
    FormatManager.apply('de-CH');
    FormatManager.apply('en');
    expect(locale.mock.calls).toEqual([['de_CH'], ['en']]);
    expect(FormatManager.formatFunc(null).format).toBe(format);
  });

  // Without a type, units run as K and M; the type decides between B and G for 1e9. Beyond 1e24
  // there is no larger prefix, so 1e30 stays at a million Y. An unknown fixed unit gives back the
  // number itself, not a string.
  it.each([
    [1234567, '0.0u', undefined, '1.2M'],
    [1.5e9, '0.0u', 'FinancialUnits', '1.5B'],
    [1.5e9, '0.0u', 'MetricUnits', '1.5G'],
    [0.005, '0.0u', undefined, '5.0m'],
    [0.5, '0.0u', undefined, '0.5'],
    [0, '0.0u', undefined, '0.0'],
    [1234567, 'u', undefined, '1.234567M'],
    ['text', '0.0u', undefined, 'text'],
    [null, '[ZARN#PFIX]$[ZARN#PFIX]0', undefined, null],
    [1234, '0.0[ZARN#UNIT]k', undefined, '1.2K'],
    [1234, '0.0[ZARN#UNIT]X', undefined, 1234],
    [1234.5, '[ZARN#PFIX]$[ZARN#PFIX]#,##0[ZARN#SFIX] USD[ZARN#SFIX]', undefined, '$1,235 USD'],
    [1e21, '#,##0', undefined, '1e+21'],
    [1e30, '0.0u', undefined, '1000000.0Y'],
    [1e40, '0.0u', undefined, '1.0e+16Y'],
  ])('formats %j by %j in %j as %j', (value, code, type, text) => {
    expect(UnitFormat.format(value, code, type)).toBe(text);
  });
});

describe('TextUtils', () => {
  afterEach(() => TextUtils.destroy());

  it('reads the font also from one declaration', () => {
    const long = 'font-weight:bold;font-size:20px;font-family:Arial';
    for (const short of ['font:bold 20px Arial', 'font: 700 20px/1.2 Arial;fill:red']) {
      expect(TextUtils.measure('Text', short).height).toBe(TextUtils.measure('Text', long).height);
    }
    // The y axis points down, so the larger font, reaching higher, has the smaller y.
    expect(TextUtils.measure('Text', long).y).toBeLessThan(
      TextUtils.measure('Text', 'font: 10px Arial').y,
    );
  });

  it('fits a text into a width, and keeps the whole one as title', () => {
    const node = document.createElementNS('http://www.w3.org/2000/svg', 'text');
    document.body.append(node);
    const style = 'font-size:12px;font-family:Arial';
    const { width } = TextUtils.fastMeasure('A long label', '12px', 'normal', 'Arial');

    expect(TextUtils.ellipsis('A long label', node, width, style)).toBe('A long label');
    expect(node.children).toHaveLength(0);
    const cut = TextUtils.ellipsis('A long label', node, width * 0.7, style);
    // The second call on the same node must replace the title element; appending another would
    // make the count below 2.
    TextUtils.ellipsis('A long label', node, width * 0.7, style);
    expect(cut).toMatch(/^A .*\.\.\.$/);
    expect([
      node.firstChild!.textContent,
      node.children.length,
      node.children[0].textContent,
    ]).toEqual([cut, 1, 'A long label']);

    expect([TextUtils.ellipsis('A long label', node, 0), node.textContent]).toEqual(['', '']);
    expect(TextUtils.ellipsis(0, null, 100)).toBe('');
  });
});
