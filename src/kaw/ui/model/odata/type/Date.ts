/*
 * Gives TemporalType the format for days and the two conversions between model text and date.
 */
import { declareClass } from '../../../base/declareClass.ts';
import { DateFormat, type DateFormatOptions } from '../../../core/format/DateFormat.ts';
import { TemporalType } from './TemporalType.ts';

/** Edm.Date; the model holds texts as "2024-12-31". */
export class EdmDate extends TemporalType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.Date');
  }

  override _createFormat(options: DateFormatOptions): DateFormat {
    // `new Date('2024-12-31')` is midnight of universal time, so the format must use UTC too: west
    // of Greenwich, local time would show the 30th.
    return DateFormat.getDateInstance({ ...options, UTC: true });
  }

  override _toDate(value: unknown): Date | undefined {
    return typeof value === 'string' && /^\d{4}-\d\d-\d\d$/.test(value)
      ? new Date(value)
      : undefined;
  }

  override _toModel(date: Date): string {
    return date.toISOString().split('T')[0];
  }
}
export default EdmDate;
