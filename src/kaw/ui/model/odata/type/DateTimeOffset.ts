import { declareClass } from '../../../base/declareClass.ts';
import { DateFormat, type DateFormatOptions } from '../../../core/format/DateFormat.ts';
import formatOptions from '../../../core/format/number/options.ts';
import readMoment from './readMoment.ts';
import { TemporalType } from './TemporalType.ts';

/** Edm.DateTimeOffset; the model holds dates, or with the constraint `V4` their texts by ISO 8601. */
export class DateTimeOffset extends TemporalType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.DateTimeOffset');
  }

  setV4(): this {
    this.oConstraints = { ...this.oConstraints, V4: true };
    return this;
  }

  override _createFormat(options: DateFormatOptions): DateFormat {
    return DateFormat.getDateTimeInstance(options);
  }

  override _toDate(value: unknown): Date | undefined {
    const date = typeof value === 'string' ? readMoment(value) : value;
    return date instanceof Date ? date : undefined;
  }

  /** A text has as many digits after the seconds as the constraint `precision` says. */
  override _toModel(date: Date): Date | string {
    const precision = formatOptions.readDigits(this.oConstraints.precision) ?? 0;
    const [whole, fraction] = date.toISOString().slice(0, -1).split('.');
    const digits = precision ? `.${fraction.padEnd(precision, '0').slice(0, precision)}` : '';
    return this.oConstraints.V4 ? `${whole}${digits}Z` : date;
  }
}
export default DateTimeOffset;
