import TimezoneUtils from '../../../../base/i18n/date/TimezoneUtils.ts';
import { declareClass } from '../../../base/declareClass.ts';
import { DateFormat, type DateFormatOptions } from '../../../core/format/DateFormat.ts';
import { CompositeType } from '../../CompositeType.ts';
import { FormatException } from '../../FormatException.ts';
import { ParseValueException } from '../../ParseValueException.ts';
import type { Type } from '../../Type.ts';
import { DateTimeOffset } from './DateTimeOffset.ts';
import readMoment from './readMoment.ts';

type Parts = [moment?: Date | string | null, timezone?: string | null];

/** A moment and the time zone in which it is shown, as the two parts of a binding. */
export class DateTimeWithTimezone extends CompositeType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.DateTimeWithTimezone');
    Object.assign(this.prototype, { bUseRawValues: true, bParseWithValues: true });
  }

  /** Of the part with the moment. That of a V4 service comes with the metadata. */
  declare _momentType: Type | null | undefined;

  override getPartsListeningToTypeChanges(): number[] {
    return [0];
  }

  override processPartTypes([momentType]: (Type | null | undefined)[]): void {
    this._momentType = momentType;
  }

  /** Without a moment, the name of the zone, where that is shown. */
  override formatValue([moment, timezone]: Parts, internalType: string): Date | string | null {
    const date = typeof moment === 'string' ? readMoment(moment) : (moment ?? null);
    const target = this.getPrimitiveType(internalType);
    if (target === 'object') {
      return date;
    }
    if (target !== 'string') {
      throw new FormatException(`Don't know how to format ${this.getName()} to ${internalType}`);
    }
    // V4 may read the two apart: until the zone has come, this would be the time of another place
    if (date && timezone === undefined && this._momentType instanceof DateTimeOffset) {
      return null;
    }
    if (date) {
      return this._createFormat().format(date, timezone);
    }
    const showsZone = timezone && this.oFormatOptions.showTimezone !== false;
    return showsZone ? this._createFormat().getTimezoneName(timezone) : null;
  }

  /** A field may be for the zone alone. */
  override _isForFirstPart(): boolean {
    const { showDate, showTime } = this.oFormatOptions;
    return showDate !== false || showTime !== false;
  }

  /** A text that names no zone is read in the present one. A field for the zone alone leaves the moment. */
  override parseValue(
    value: unknown,
    _internalType: string,
    [current, timezone]: Parts = [],
  ): Parts {
    const [date, read] = typeof value === 'string' && value ? this._read(value, timezone) : [value];
    const named = isSameZone(read, timezone) ? timezone : read;
    if (!this._isForFirstPart()) {
      return [undefined, named ?? null];
    }
    return [date instanceof Date ? this._toModel(date, current) : null, named ?? timezone];
  }

  /** The moment keeps the form that it has in the model, and begins with that of its type. */
  _toModel(date: Date, current: Parts[0]): Date | string {
    if (typeof current === 'string') {
      return date.toISOString().replace('.000', '');
    }
    const type = this._momentType;
    return !current && type instanceof DateTimeOffset ? type._toModel(date) : date;
  }

  override validateValue(): void {}

  override getPlaceholderText(): string {
    return this._createFormat().getPlaceholderText();
  }

  /** A field that shows the zone apart from the text writes all of it here. */
  _read(text: string, timezone: Parts[1]): Parts {
    const whole = { showDate: true, showTime: true, showTimezone: true };
    const parts =
      this._createFormat().parse<Parts>(text, timezone) ??
      this._createFormat(whole).parse<Parts>(text, timezone);
    if (!parts) {
      // who follows an example with a zone would give that to the record
      const format = this._createFormat(this._isForFirstPart() ? { showTimezone: false } : {});
      throw new ParseValueException(this._getMessage('EnterLike', format.getPlaceholderText()));
    }
    return parts;
  }

  _createFormat(shown?: DateFormatOptions): DateFormat {
    return DateFormat.getDateTimeWithTimezoneInstance({
      strictParsing: true,
      keepsYear: true,
      ...this.oFormatOptions,
      ...shown,
    });
  }
}
export default DateTimeWithTimezone;

/** Some have two keys, as "Asia/Kolkata" and "Asia/Calcutta": a text tells only what both are called. */
function isSameZone(one: Parts[1], other: Parts[1]): boolean {
  const [key, otherKey] = [one, other].map((zone) => zone && TimezoneUtils.getTELKTimezone(zone));
  return !!key && key === otherKey;
}
