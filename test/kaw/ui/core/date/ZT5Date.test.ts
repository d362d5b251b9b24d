/*
 * Checks a date class whose local fields follow the configured time zone instead of that of the
 * machine, while it still passes for a platform date. Instants are built from numbers, texts or
 * other dates, and then read or moved through local and universal fields. The zone is global state
 * that is set anew before each test, and several tests change it midway to show which zone a date
 * goes by.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import deepClone from '../../../../../src/kaw/base/util/deepClone.ts';
import { ZT5Date } from '../../../../../src/kaw/ui/core/date/ZT5Date.ts';

/**
 * Months are shifted to count from 1, so the expected arrays read like written dates.
 */
const fields = (date: Date) => [
  date.getFullYear(),
  date.getMonth() + 1,
  date.getDate(),
  date.getHours(),
  date.getMinutes(),
];

describe('ZT5Date', () => {
  // none of them is the zone of the machine
  beforeEach(() => Localization.setTimezone('Pacific/Kiritimati'));

  it('has the fields of the configured zone and stands for a date', () => {
    // 23:30 UTC on 31 December plus 14 hours is 13:30 on 1 January 2025, a Wednesday, so year,
    // month, day and weekday all differ from their UTC values. The offset has the platform's sign:
    // negative east of Greenwich.
    const date = ZT5Date.getInstance(Date.UTC(2024, 11, 31, 23, 30));

    expect(fields(date)).toEqual([2025, 1, 1, 13, 30]);
    expect(date.getDay()).toBe(3);
    expect(date.getTimezoneOffset()).toBe(-14 * 60);
    expect(date).toBeInstanceOf(Date);
    expect(Object.prototype.toString.call(date)).toBe('[object Date]');
    expect(new Date(date).toISOString()).toBe('2024-12-31T23:30:00.000Z');
    expect(date.toISOString()).toBe('2024-12-31T23:30:00.000Z');
  });

  // Numbers and texts without an offset are local to the zone: midnight on 15 May is 10:00 UTC the
  // day before. Texts with an offset keep their own, and a bare ISO day is midnight UTC, as on the
  // platform. Month 12, day 32 runs over to 1 February 2025, which begins at 10:00 UTC on 31
  // January.
  it.each<[any[], string]>([
    [[2024, 4, 15], '2024-05-14T10:00'],
    [[2024, 4, 15, 9, 8, 7, 6], '2024-05-14T19:08:07.006'],
    [[2024, 12, 32], '2025-01-31T10:00'],
    [['2024-05-15T09:00:00'], '2024-05-14T19:00'],
    [['May 15, 2024 09:00'], '2024-05-14T19:00'],
    [['2024-05-15T09:00:00Z'], '2024-05-15T09:00'],
    [['2024-05-15T09:00:00+02:00'], '2024-05-15T07:00'],
    [['Wed, 15 May 2024 09:00:00 GMT'], '2024-05-15T09:00'],
    [['Wed May 15 2024 09:00:00 GMT+0200 (Central European Summer Time)'], '2024-05-15T07:00'],
    [['2024-05-15'], '2024-05-15T00:00'],
    [[new Date(0)], '1970-01-01T00:00'],
  ])('%j is the instant %s', (dateArguments, instant) => {
    // The expected side is made from a text ending in Z, so the configured zone has no part in it.
    expect(ZT5Date.getInstance(...(dateArguments as [number]))).toEqual(
      ZT5Date.getInstance(`${instant}Z`),
    );
  });

  it.each(['x', Number.NaN])('stays invalid when made from %j', (value) => {
    const date = ZT5Date.getInstance(value);
    expect(date.getTime()).toBeNaN();
    expect(date.getHours()).toBeNaN();
    expect(`${date} ${date.toTimeString()}`).toBe('Invalid Date Invalid Date');

    // Setting the year revives an invalid date at midnight on 1 January, as the platform's own
    // setter does.
    date.setFullYear(2024);
    expect(fields(date)).toEqual([2024, 1, 1, 0, 0]);
  });

  it('moves its fields as they count on in the zone', () => {
    Localization.setTimezone('Europe/Berlin');
    // Clocks in Berlin went from 2:00 to 3:00 on 26 March 2023, so 2:30 does not exist that day
    // and becomes 3:30. Later moves start from 3:30 and do not return to 2:30.
    const date = ZT5Date.getInstance(2023, 2, 25, 2, 30);

    date.setDate(26);
    expect(fields(date)).toEqual([2023, 3, 26, 3, 30]);
    date.setMonth(12, 31);
    expect(fields(date)).toEqual([2024, 1, 31, 3, 30]);
    // 31 February 2024 runs over to 2 March.
    date.setMonth(1);
    expect(fields(date)).toEqual([2024, 3, 2, 3, 30]);
    // The setter takes 50 as the year 50, not as 1950.
    date.setFullYear(50);
    expect(date.getFullYear()).toBe(50);
    expect(date.setHours(0, 0, 0, 0)).toBe(date.getTime());
    date.setMinutes('x' as any);
    expect(date.getTime()).toBeNaN();
  });

  // Local fields must not stay behind when a universal one is set: 0:00 UTC is 14:00 here, and
  // 1:00 UTC is 15:00.
  it('follows changes of its universal-time fields', () => {
    const date = ZT5Date.getInstance(Date.UTC(2024, 0, 1));
    expect(date.getHours()).toBe(14);
    date.setUTCHours(1);
    expect(date.getHours()).toBe(15);
  });

  it('keeps its zone in deep copies', () => {
    const date = ZT5Date.getInstance(2024, 0, 5, 14);
    // The zone changes after the date was made. The copy still reads 14:00, where Berlin would
    // show 1:00 for the same instant.
    Localization.setTimezone('Europe/Berlin');
    const copy = deepClone({ date }).date;

    expect(copy).not.toBe(date);
    expect(fields(copy)).toEqual([2024, 1, 5, 14, 0]);
  });

  it('writes texts of its zone', () => {
    // An offset with a half hour west of Greenwich tests both the sign and the minutes of the
    // text: -0330.
    Localization.setTimezone('America/St_Johns');
    const date = ZT5Date.getInstance(2024, 0, 5, 14, 5, 9);

    expect(date.toTimeString()).toBe('14:05:09 GMT-0330');
    expect(date.toString()).toBe('Fri Jan 05 2024 14:05:09 GMT-0330');
    expect(date.toLocaleTimeString('en-GB')).toBe('14:05:09');
  });

  it('accepts platform dates only where their fields are of the same zone', () => {
    expect(() => ZT5Date.checkDate(new Date())).toThrow(/instance of kaw.ui.core.date.ZT5Date/);
    expect(() => ZT5Date.checkDate(new Date(Number.NaN))).toThrow('The given Date is not valid');
    ZT5Date.checkDate(ZT5Date.getInstance());

    // Once the configured zone is that of the machine, the fields of a platform date mean the
    // same, and the check lets it through.
    Localization.setTimezone(Intl.DateTimeFormat().resolvedOptions().timeZone);
    ZT5Date.checkDate(new Date());
  });
});
