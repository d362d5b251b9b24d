import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import Formatting from '../../../../../../src/kaw/base/i18n/Formatting.ts';
import Log from '../../../../../../src/kaw/base/Log.ts';
import '../../../../../../src/kaw/ui/core/library.ts';
import { EdmBoolean } from '../../../../../../src/kaw/ui/model/odata/type/Boolean.ts';
import { EdmDate } from '../../../../../../src/kaw/ui/model/odata/type/Date.ts';
import { DateTime } from '../../../../../../src/kaw/ui/model/odata/type/DateTime.ts';
import { DateTimeOffset } from '../../../../../../src/kaw/ui/model/odata/type/DateTimeOffset.ts';
import { DateTimeWithTimezone } from '../../../../../../src/kaw/ui/model/odata/type/DateTimeWithTimezone.ts';
import { Decimal } from '../../../../../../src/kaw/ui/model/odata/type/Decimal.ts';
import { Guid } from '../../../../../../src/kaw/ui/model/odata/type/Guid.ts';
import { Int32 } from '../../../../../../src/kaw/ui/model/odata/type/Int32.ts';
import { EdmString } from '../../../../../../src/kaw/ui/model/odata/type/String.ts';

const GUID = '0050568D-393C-1ED4-9D97-E65F0F3FCC23';
const notNull = { nullable: false };
const long = '123456789012345678.5';

beforeAll(() => Formatting.setLanguageTag('de'));
afterAll(() => Formatting.setLanguageTag(null));

it.each([
  [new EdmString(), 'a', 'string', 'a'],
  [new EdmString(), null, 'string', ''],
  [new EdmString(), null, 'kaw.ui.core.ValueState', null],
  [new EdmString(), '12.5', 'int', 12],
  [new EdmBoolean(), true, 'string', 'true'],
  [new EdmBoolean(), false, 'boolean', false],
  [new Guid(), GUID, 'string', GUID],
  [new Decimal({}, { scale: 2 }), long, 'string', '123.456.789.012.345.678,50'],
  [new Decimal({}, { scale: 2 }), '701197.0699999998', 'string', '701.197,07'],
  [new Decimal({}, { scale: 'variable' }), '-1.25', 'string', '-1,25'],
  [new Decimal(), '12.5', 'string', '12,5'],
  [new Decimal(), '12.5', 'float', 12.5],
  [new Decimal(), 3, 'string', '3'],
  [new Int32(), 1234, 'string', '1.234'],
])('%s formats %s to %s', (type, value, internalType, result) => {
  expect(type.formatValue(value, internalType)).toBe(result);
});

it.each([
  [new EdmString(), '', 'string', null],
  [new EdmString({ parseKeepsEmptyString: true }), '', 'string', ''],
  [new EdmString(), 12, 'int', '12'],
  [new EdmBoolean(), 'true', 'string', true],
  [new EdmBoolean(), '', 'string', null],
  [new Guid(), ` ${GUID} `, 'string', GUID],
  [new Decimal({}, { scale: 1 }), '123.456.789.012.345.678,5', 'string', long],
  [new Decimal(), 1e-7, 'float', '0.0000001'],
  [new Decimal(), '', 'string', null],
  [new Decimal({ parseEmptyValueToZero: true }, notNull), '', 'string', '0'],
])('%s parses %s of %s', (type, value, internalType, result) => {
  expect(type.parseValue(value, internalType)).toBe(result);
});

const price = new Decimal({}, { precision: 5, scale: 2 });

it.each([
  [new EdmString({}, notNull), null, 'Enter at least 1 characters.'],
  [new EdmString({}, { maxLength: 2 }), 'abc', 'Enter no more than 2 characters.'],
  [new EdmBoolean({}, notNull), null, 'Enter "true" or "false".'],
  [new Guid(), 'abc', 'Enter a value of this form: 01234567-89AB-CDEF-0123-456789ABCDEF'],
  [price, '1234', 'Enter a number that is 999,99 or less.'],
  [price, '-1234', 'Enter a number that is -999,99 or greater.'],
  [price, '1.234', 'Enter a value of this form: 1,23'],
  [
    new Decimal({}, { precision: 3, scale: 'variable' }),
    '12.34',
    'Enter a value of this form: 12,3',
  ],
  [new Int32(), 2 ** 31, 'Enter a number that is 2.147.483.647 or less.'],
])('%s refuses %s', (type, value, message) => {
  expect(() => type.validateValue(value)).toThrow(message);
});

it.each([
  [new EdmString({}, { maxLength: 2 }), 'ab'],
  [new Guid(), null],
  [price, '999.990'],
  [price, '0.01'],
  [new Decimal({}, { precision: 2, scale: 2 }), '0.12'],
  [new Int32(), -(2 ** 31)],
])('%s accepts %s', (type, value) => {
  expect(() => type.validateValue(value)).not.toThrow();
});

it('writes no text for more digits than any value has, whatever the metadata of a service says', () => {
  const constraints = { V4: true, precision: 200_000_000, scale: 199_999_999 };
  const moment = new DateTimeOffset({}, constraints).parseValue('06.03.2026, 09:00:00', 'string');
  expect(String(moment).length).toBeLessThan(2000);
  expect(() => new Decimal({}, constraints).validateValue('12')).toThrow(/^.{1,2000}$/);
});

it('takes the word for today as a day, without its time', () => {
  const today = new DateTime({}, { displayFormat: 'Date' }).parseValue('heute', 'string') as Date;
  expect(today.toISOString()).toMatch(/T00:00:00\.000Z$/);
});

it('a moment keeps the key of its time zone, also where that has another one', () => {
  const type = new DateTimeWithTimezone();
  const parts: Parameters<typeof type.parseValue>[2] = ['2026-03-06T00:00:00Z', 'Asia/Kolkata'];
  const text = type.formatValue(parts, 'string');
  expect(type.parseValue(text, 'string', parts)).toEqual(parts);
});

it('shows how a moment is written without a zone, which would take the place of its own', () => {
  const parse = (text: string) =>
    new DateTimeWithTimezone().parseValue(text, 'string', [null, 'Asia/Seoul']);
  expect(() => parse('5. April mittags')).toThrow(/ 31\.12\.\d{4}, 23:59:58$/);
  expect(parse('31.12.2027, 23:59:58')).toEqual([new Date('2027-12-31T14:59:58Z'), 'Asia/Seoul']);
});

it('shows no time of a V4 record in the zone of its user while its own is being read', () => {
  const type = new DateTimeWithTimezone({ style: 'short' });
  const show = (zone?: string | null) => type.formatValue(['2026-03-06T00:00:00Z', zone], 'string');
  type.processPartTypes([new DateTimeOffset()]);
  expect([show(), show('Asia/Tokyo')]).toEqual([null, '06.03.26, 09:00 Asien, Tokio']);
  // other records may name none
  expect(show(null)).toContain('26');
  type.processPartTypes([undefined]);
  expect(show()).toContain('26');
});

it.each([
  ['2026-02-30', 'T10:00:00Z'],
  ['03.04.2026', ' 10:00:00'],
])('shows no other day for %s%s, which engines read as another one', (day, time) => {
  const moment = day + time;
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  expect(() => new EdmDate().formatValue(day, 'string')).toThrow('Illegal');
  expect(() => new DateTimeOffset().formatValue(moment, 'string')).toThrow('Illegal');
  expect(new DateTimeWithTimezone().formatValue([moment, 'Asia/Kolkata'], 'string')).toBe('');
});
