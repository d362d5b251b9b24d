import { declareClass } from '../../../base/declareClass.ts';
import { DateFormat, type DateFormatOptions } from '../../../core/format/DateFormat.ts';
import { TemporalType } from './TemporalType.ts';

/** Edm.DateTime; the model holds dates. With the constraint `displayFormat` "Date" they are days, at midnight of universal time. */
export class DateTime extends TemporalType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.DateTime');
  }

  override _createFormat(options: DateFormatOptions): DateFormat {
    return this._isDay()
      ? DateFormat.getDateInstance({ ...options, UTC: true })
      : DateFormat.getDateTimeInstance(options);
  }

  override _toDate(value: unknown): Date | undefined {
    return value instanceof Date ? value : undefined;
  }

  /** "today" is read as this very moment. */
  override _toModel(date: Date): Date {
    if (this._isDay()) {
      date.setUTCHours(0, 0, 0, 0);
    }
    return date;
  }

  _isDay(): boolean {
    const { displayFormat, isDateOnly } = this.oConstraints;
    return displayFormat === 'Date' || !!isDateOnly;
  }
}
export default DateTime;
