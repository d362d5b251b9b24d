/*
 * Carries values between model and control by way of a JavaScript date. Subclasses supply the
 * format and the two conversions, `_toDate` from the model and `_toModel` back to it. Formatting
 * and validation both read the model value through `_readModelValue`, so they refuse the same
 * values. The format is built on first use and shared by formatting, parsing and the question
 * whether dates carry their fields in universal time.
 */
import TimezoneUtils from '../../../../base/i18n/date/TimezoneUtils.ts';
import Localization from '../../../../base/i18n/Localization.ts';
import { declareClass } from '../../../base/declareClass.ts';
import isMissingDay from '../../../core/date/isMissingDay.ts';
import { ZT5Date } from '../../../core/date/ZT5Date.ts';
import type { DateFormat, DateFormatOptions } from '../../../core/format/DateFormat.ts';
import { FormatException } from '../../FormatException.ts';
import { ParseValueException } from '../../ParseValueException.ts';
import type { TypeOptions } from '../../SimpleType.ts';
import { ValidateValueException } from '../../ValidateValueException.ts';
import { ODataType } from './ODataType.ts';

/** The base of the types for days and times. Controls get texts, or dates for properties of the type "object". */
export abstract class TemporalType extends ODataType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.TemporalType', { metadata: { abstract: true } });
  }

  /**
   * Null until `getFormat` builds it, and again after a change of localization, so that the next
   * use picks up the new settings.
   */
  declare oFormat: DateFormat | null;

  constructor(formatOptions: TypeOptions = {}, constraints?: TypeOptions) {
    super();
    this.oFormat = null;
    this._setUp(formatOptions, constraints);
  }

  abstract _createFormat(options: DateFormatOptions): DateFormat;
  /** The date that the format is to write; nothing for a value that is none of this type. */
  abstract _toDate(value: unknown): Date | undefined;
  /**
   * Gets a parsed date or one from a control. With a UTC format, its UTC fields hold the value by
   * then.
   */
  abstract _toModel(date: Date): unknown;

  override getFormat(): DateFormat {
    // The type's own format options come last and thus can override both defaults.
    this.oFormat ??= this._createFormat({
      strictParsing: true,
      keepsYear: true,
      ...this.oFormatOptions,
    });
    return this.oFormat;
  }

  override _handleLocalizationChange(): void {
    this.oFormat = null;
  }

  override formatValue(value: unknown, internalType: string): unknown {
    const target = this.getPrimitiveType(internalType);
    if (value === null || value === undefined || target === 'any') {
      return value ?? null;
    }
    const date = this._readModelValue(value);
    if (!date) {
      throw new FormatException(`Illegal ${this.getName()} value: ${value}`);
    }
    if (target === 'string') {
      return this.getFormat().format(date);
    }
    if (target === 'object') {
      // Without a UTC format the date is a real moment and goes out as it is.
      return this._isUTC() ? ZT5Date._fromWallClock(date) : date;
    }
    throw new FormatException(`Don't know how to format ${this.getName()} to ${internalType}`);
  }

  override parseValue(value: unknown, internalType: string): unknown {
    if (value === null || value === '') {
      return null;
    }
    if (this.getPrimitiveType(internalType) === 'object' && value instanceof Date) {
      const zone = Localization.getTimezone();
      // The control's date shows its fields in the user's time zone, while `_toModel` expects them
      // as UTC fields. Without this step, 14:30 picked two hours ahead of UTC would be stored as
      // 12:30.
      return this._toModel(this._isUTC() ? TimezoneUtils.convertToTimezone(value, zone) : value);
    }
    const date = typeof value === 'string' && this.getFormat().parse(value);
    if (!date) {
      throw new ParseValueException(this._getHint());
    }
    return this._toModel(date);
  }

  override validateValue(value: unknown): void {
    // Null depends on `isNullable` alone; undefined is no value of the type and fails.
    if (value === null ? !this.isNullable() : !this._readModelValue(value)) {
      throw new ValidateValueException(this._getHint());
    }
  }

  _readModelValue(value: unknown): Date | undefined {
    const date = typeof value === 'string' && isMissingDay(value) ? undefined : this._toDate(value);
    // An unreadable text still gives a Date object, only with NaN as its time, so testing for an
    // object would not be enough.
    return date && !Number.isNaN(date.getTime()) ? date : undefined;
  }

  /** Its values are fields without a zone, which dates carry as those of universal time. */
  _isUTC(): boolean {
    return !!this.getFormat().oFormatOptions.UTC;
  }

  _getHint(): string {
    return this._getMessage('EnterLike', this.getPlaceholderText());
  }
}
export default TemporalType;
