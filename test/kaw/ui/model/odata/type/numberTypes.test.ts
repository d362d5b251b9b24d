import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import Formatting from '../../../../../../src/kaw/base/i18n/Formatting.ts';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { Byte } from '../../../../../../src/kaw/ui/model/odata/type/Byte.ts';
import { Double } from '../../../../../../src/kaw/ui/model/odata/type/Double.ts';
import { Int64 } from '../../../../../../src/kaw/ui/model/odata/type/Int64.ts';
import { Raw } from '../../../../../../src/kaw/ui/model/odata/type/Raw.ts';
import { Single } from '../../../../../../src/kaw/ui/model/odata/type/Single.ts';

const notNull = { nullable: false };

beforeAll(() => Formatting.setLanguageTag('de'));
afterAll(() => Formatting.setLanguageTag(null));

it.each([
  [new Double(), 1.5e20, 'string', '1,5\u00a0E+20'],
  [new Double(), 0.00001, 'string', '1\u00a0E-5'],
  [new Double(), -1234.5, 'string', '-1.234,5'],
  [new Double({ maxFractionDigits: 1 }), 1.2345, 'string', '1,2345'],
  [new Double({ style: 'short' }), 1234567, 'string', '1,2\u00a0Mio.'],
  [new Double(), '12.5', 'int', 12],
  [new Double(), '12.5', 'float', 12.5],
  [new Double(), '1.25E+1d', 'float', 12.5],
  [new Double(), undefined, 'string', null],
  [new Single(), 0, 'string', '0'],
  [new Single(), Math.fround(0.1), 'string', '0,1'],
  [new Single(), Math.fround(16777.215), 'string', '16.777,215'],
  [new Byte(), 1234, 'string', '1.234'],
  [new Byte(), 1.7, 'int', 1],
  [new Int64(), '9007199254740993', 'string', '9.007.199.254.740.993'],
  [new Int64(), '-12', 'int', -12],
  [new Int64(), 'x', 'any', 'x'],
  [new Raw(), 'x', 'any', 'x'],
])('%s formats %s to %s', (type, value, internalType, result) => {
  expect(type.formatValue(value, internalType)).toBe(result);
});

it.each([
  [new Double(), '1,5\u00a0E+20', 'string', 1.5e20],
  [new Single(), '0,1', 'string', 0.10000000149011612],
  [new Single(), 0.1, 'float', 0.10000000149011612],
  [new Byte(), '', 'string', null],
  [new Byte({ parseEmptyValueToZero: true }, notNull), '', 'string', 0],
  [new Byte(), 1.7, 'float', 1],
  [new Int64({ parseEmptyValueToZero: true }, notNull), '', 'string', '0'],
  [new Int64(), '9.223.372.036.854.775.807', 'string', '9223372036854775807'],
  [new Int64(), -1234567, 'int', '-1234567'],
])('%s parses %s from %s', (type, value, internalType, result) => {
  expect(type.parseValue(value, internalType)).toBe(result);
});

it('writes model values the same in all languages', () => {
  Formatting.setLanguageTag('sv');
  expect(new Int64().parseValue(-5, 'int')).toBe('-5');
  Formatting.setLanguageTag('de');
});

describe('messages', () => {
  const getText = (_key: string) => `text of ${_key}`;
  const attempt = (call: () => unknown) => {
    try {
      call();
      return undefined;
    } catch (error) {
      return `${(error as Error).name}: ${(error as Error).message}`;
    }
  };

  beforeAll(() => {
    kaw.ui.loader._.defineModuleSync('kaw/ui/core/Lib.js', {
      getResourceBundleFor: () => ({ getText }),
    });
  });

  it.each([
    [() => new Double().parseValue('x', 'string'), 'ParseValueException: text of EnterNumber'],
    [() => new Double().validateValue('1'), 'ValidateValueException: text of EnterNumber'],
    [
      () => new Double({}, notNull).validateValue(null),
      'ValidateValueException: text of EnterNumber',
    ],
    [() => new Double().validateValue(null), undefined],
    [() => new Byte().parseValue('1,5', 'string'), 'ParseValueException: text of EnterInt'],
    [() => new Byte().validateValue(256), 'ValidateValueException: text of EnterNumberMax'],
    [() => new Byte().validateValue(-1), 'ValidateValueException: text of EnterNumberMin'],
    [() => new Byte().validateValue(255), undefined],
    [
      () => new Int64().formatValue('9007199254740993', 'int'),
      'FormatException: text of EnterNumberMax',
    ],
    [
      () => new Int64().validateValue('9223372036854775808'),
      'ValidateValueException: text of EnterNumberMax',
    ],
    [() => new Int64().validateValue('-9223372036854775808'), undefined],
    [() => new Int64().validateValue(5), 'ValidateValueException: text of EnterInt'],
    [() => new Int64({}, notNull).validateValue(null), 'ValidateValueException: text of EnterInt'],
    [
      () => new Byte().formatValue('1', 'string'),
      'FormatException: Illegal kaw.ui.model.odata.type.Byte value: 1',
    ],
    [
      () => new Int64().parseValue(true, 'boolean'),
      "ParseValueException: Don't know how to parse kaw.ui.model.odata.type.Int64 from boolean",
    ],
    [
      () => new Double().formatValue('1,234.50', 'string'),
      'FormatException: Illegal kaw.ui.model.odata.type.Double value: 1,234.50',
    ],
    [
      () => new Raw().formatValue(1, 'string'),
      "FormatException: Type 'kaw.ui.model.odata.type.Raw' does not support formatting",
    ],
  ])('case %#: %s', (call, message) => {
    expect(attempt(call)).toBe(message);
  });
});

it('follows the language, and keeps its options', () => {
  const type = new Double({ minFractionDigits: 1 });
  expect(type.formatValue(5, 'string')).toBe('5,0');

  Formatting.setLanguageTag('en');
  expect(type.formatValue(5, 'string')).toBe('5,0');
  type._handleLocalizationChange();
  expect(type.formatValue(5, 'string')).toBe('5.0');
  Formatting.setLanguageTag('de');

  type.setFormatOptions();
  expect(type.oFormatOptions).toEqual({ minFractionDigits: 1 });
});

it('warns that an empty value is null where null is allowed', () => {
  const log = vi.spyOn(Log, 'warning').mockImplementation(() => {});
  new Double({ parseEmptyValueToZero: true });

  expect(log).toHaveBeenCalledWith(
    'The parseEmptyValueToZero format option is ignored as the nullable constraint is not false.',
    undefined,
    'kaw.ui.model.odata.type.Double',
  );
});
