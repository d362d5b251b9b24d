/*
 * Maps a time of day to a plain text and back by placing it on the first of January 1970 in UTC;
 * the base class does the rest.
 */
import { declareClass } from '../../../base/declareClass.ts';
import type { DateFormat, DateFormatOptions } from '../../../core/format/DateFormat.ts';
import createTimeFormat from './createTimeFormat.ts';
import { TemporalType } from './TemporalType.ts';

/** Edm.TimeOfDay; the model holds texts as "23:59:58". */
export class TimeOfDay extends TemporalType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.TimeOfDay');
  }

  override _createFormat(options: DateFormatOptions): DateFormat {
    return createTimeFormat(options);
  }

  override _toDate(value: unknown): Date | undefined {
    return typeof value === 'string' ? new Date(`1970-01-01T${value}Z`) : undefined;
  }

  override _toModel(date: Date): string {
    // From "1970-01-01T23:59:58.000Z" this cuts "23:59:58". Fractions of a second are lost.
    return date.toISOString().slice(-13, -5);
  }
}
export default TimeOfDay;
