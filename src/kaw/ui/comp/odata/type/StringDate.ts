import { declareClass } from '../../../base/declareClass.ts';
import { DateFormat, type DateFormatOptions } from '../../../core/format/DateFormat.ts';
import { SimpleType } from '../../../model/SimpleType.ts';
import { ValidateValueException } from '../../../model/ValidateValueException.ts';

const MODEL_FORM = /^\d{8}$/;

/** A calendar date that the model keeps as a text of eight digits, as in "20240515". */
export class StringDate extends SimpleType {
  static {
    declareClass(this, 'kaw.ui.comp.odata.type.StringDate', {});
  }

  declare displayFormatter: DateFormat;
  declare parseFormatter: DateFormat;

  /** Takes the options of the date format that writes the dates. */
  constructor(formatOptions?: DateFormatOptions) {
    super(formatOptions);
    this.sName = 'kaw.ui.comp.odata.type.StringDate';
    this.parseFormatter = DateFormat.getDateInstance({
      UTC: false,
      pattern: 'yyyyMMdd',
      calendarType: 'Gregorian',
      strictParsing: true,
    });
    this._handleLocalizationChange();
  }

  /** The date for people as a text, or for anything else than texts as a date. */
  override formatValue(value: Date | string | null | undefined, internalType?: string): unknown {
    if (value === null || value === undefined || value === '') {
      return null;
    }
    const date = value instanceof Date ? value : this._readModelValue(value);
    return this._isText(internalType) ? this.displayFormatter.format(date) : date;
  }

  /** The model's text of a date, or of such a text itself. What is no date gives the empty text. */
  override parseValue(
    value: Date | string | null | undefined,
    internalType?: string,
  ): string | null {
    if (value === null || value === undefined || value === '') {
      return null;
    }
    return this.parseFormatter.format(
      this._isText(internalType) ? this._readModelValue(value as string) : (value as Date),
    );
  }

  override validateValue(value: string | null | undefined): void {
    if (value !== null && value !== undefined && !this._readModelValue(value)) {
      throw new ValidateValueException(`${value} is not a valid date`);
    }
  }

  /** The language of the dates is that of the time when the formatter was made. */
  override _handleLocalizationChange(): void {
    this.displayFormatter = DateFormat.getDateInstance({ ...this.oFormatOptions, UTC: false });
  }

  /** Cards also convert dates without a control, and then name no type. */
  _isText(internalType: string | undefined): boolean {
    return internalType !== undefined && this.getPrimitiveType(internalType) === 'string';
  }

  /** The date format alone would also take other forms and words such as "today". */
  _readModelValue(value: string): Date | null {
    return MODEL_FORM.test(value) ? this.parseFormatter.parse(value) : null;
  }
}

export default StringDate;
