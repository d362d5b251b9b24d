/*
 * Maps a time of day to a record of milliseconds and back, with the UTC fields of a date as the
 * go-between. The base class does the formatting, parsing and checking.
 */
import { declareClass } from '../../../base/declareClass.ts';
import type { DateFormat, DateFormatOptions } from '../../../core/format/DateFormat.ts';
import createTimeFormat from './createTimeFormat.ts';
import { TemporalType } from './TemporalType.ts';

/** Edm.Time; the model holds records with `ms`, the milliseconds since midnight. */
export class Time extends TemporalType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.Time');
  }

  override _createFormat(options: DateFormatOptions): DateFormat {
    return createTimeFormat(options);
  }

  override _toDate(value: unknown): Date | undefined {
    const hasTime = typeof value === 'object' && value !== null && 'ms' in value;
    return hasTime ? new Date(Number(value.ms)) : undefined;
  }

  override _toModel(date: Date): { __edmType: string; ms: number } {
    const day = 86_400_000;
    // The remainder drops the day. It is negative for dates before 1970, so a day is added:
    // -3,600,000 becomes 82,800,000, which is 23:00.
    return { __edmType: 'Edm.Time', ms: ((date.getTime() % day) + day) % day };
  }
}
export default Time;
