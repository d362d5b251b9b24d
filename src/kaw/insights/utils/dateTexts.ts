/**
 * Dates as insight cards write them. The texts name no zone: they show the day and the time of the
 * configured one, and are read as that same day and time.
 */
import readDate from '../../ui/core/date/readDate.ts';
import { ZT5Date } from '../../ui/core/date/ZT5Date.ts';
import ODataUtils from '../../ui/model/odata/ODataUtils.ts';

const dateTexts = {
  /** "2027-03-01T00:00:00.000", at the start of the day unless the time is kept. */
  toText(date: Date, keepsTime = false): string {
    const local = ZT5Date.getInstance(date.getTime());
    const clock = new Date(0);

    clock.setUTCFullYear(local.getFullYear(), local.getMonth(), local.getDate());
    if (keepsTime) {
      clock.setUTCHours(
        local.getHours(),
        local.getMinutes(),
        local.getSeconds(),
        local.getMilliseconds(),
      );
    }
    return clock.toISOString().slice(0, -1);
  },

  /** "datetime'2027-03-01T00:00:00'". */
  toLiteral(date: Date, keepsTime = false): string {
    return `datetime'${dateTexts.toText(date, keepsTime).slice(0, -4)}'`;
  },

  /** "20270301", for services that keep dates as texts. */
  toDigits(date: Date): string {
    return dateTexts.toText(date).slice(0, 10).replaceAll('-', '');
  },

  /** The literal of the type "Edm.DateTime": an instant in universal time. Nothing for what is no date. */
  toEdmLiteral(value: Date | string): string | undefined {
    const isZoneless = typeof value === 'string' && /^[\d-]+T[\d:.]+$/.test(value);
    const date = isZoneless ? new Date(`${value}Z`) : new Date(value);
    return dateTexts.read(value) && ODataUtils._formatValue(date, 'Edm.DateTime');
  },

  /** Nothing for what is no date. A text needs a year: the engine would find a date in "QUARTER1". */
  read(value: unknown): Date | undefined {
    const isText = typeof value === 'string' && /\b\d{4}\b/.test(value);
    const date = isText ? readDate(value) : value;
    return date instanceof Date && !Number.isNaN(date.getTime()) ? date : undefined;
  },
};

export default dateTexts;
