/**
 * Dates, written and read in the user's language. The format option `source` describes what stands in
 * the model in place of a date: a text of the given pattern, or with the pattern "timestamp" the
 * milliseconds since 1970. Constraints: minimum and maximum, in the form of the model.
 */
import { declareClass } from '../../base/declareClass.ts';
import { DateFormat } from '../../core/format/DateFormat.ts';
import { FormatException } from '../FormatException.ts';
import type { ModelData } from '../Model.ts';
import { ParseValueException } from '../ParseValueException.ts';
import type { ControlValue, ModelFormat, TypeOptions } from '../SimpleType.ts';
import { FormattedType } from './FormattedType.ts';

const TIMESTAMP: ModelFormat = {
  format: (date: Date) => date.getTime(),
  parse: (timestamp: unknown) => toValidDate(new Date(Number(timestamp))),
};

/** Services write "0000-00-00" or "00000000" where there is none. */
const NO_DATE = /^\D*0[0\D]*$/;

/** The hour at which a day ends, before the zeros of its minutes and the offset of its zone. */
const LAST_HOUR = /24(?=[0\D]*([+-]\d\d(:?\d\d)?)?$)/;

export class DateType extends FormattedType {
  static {
    declareClass(this, 'kaw.ui.model.type.Date');
  }

  /** Writes and reads the texts that the user sees. */
  declare oOutputFormat: DateFormat;

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super(formatOptions, constraints);
    this.sName = 'Date';
  }

  _createFormat(options: TypeOptions): DateFormat {
    return DateFormat.getDateInstance(options);
  }

  /** The form of a text in the model whose pattern is not given. */
  _getSourcePattern(): string {
    return 'yyyy-MM-dd';
  }

  override _createFormats(): void {
    const { source, ...options } = this.oFormatOptions;
    // what is typed as 31 February, or with the month second, is an error and no other day
    this.oOutputFormat = this._createFormat({ strictParsing: true, keepsYear: true, ...options });
    if (source) {
      const pattern = source.pattern ?? this._getSourcePattern();
      this.oInputFormat =
        pattern === 'timestamp'
          ? TIMESTAMP
          : this._createModelFormat({ calendarType: 'Gregorian', ...source, pattern });
    } else {
      this.oInputFormat = undefined;
    }
  }

  /** What is no day isn't taken for another one. But a day may end at 24:00. */
  _createModelFormat(options: TypeOptions): ModelFormat {
    const strict = this._createFormat({ strictParsing: true, ...options });
    const isEndOfDay = (text: unknown) =>
      typeof text === 'string' &&
      LAST_HOUR.test(text) &&
      strict.parse(text.replace(LAST_HOUR, '00'));
    return {
      format: (date: Date) => strict.format(date),
      parse: (text: string) =>
        strict.parse(text) ?? (isEndOfDay(text) ? this._createFormat(options).parse(text) : null),
    };
  }

  getOutputPattern(): string {
    return this.oOutputFormat.oFormatOptions.pattern;
  }

  override getPlaceholderText(): string {
    return this.oOutputFormat.getPlaceholderText();
  }

  override formatValue(value: unknown, internalType: string): ControlValue {
    if (value === null || value === undefined || value === '') {
      return null;
    }

    const date = this._fromModel(value);
    if (!date && NO_DATE.test(String(value))) {
      return null;
    }
    if (!date) {
      throw new FormatException(`"${value}" is no date of the expected form`);
    }
    switch (this.getPrimitiveType(internalType)) {
      case 'string':
      case 'any':
        return this.oOutputFormat.format(date);
      case 'object':
        return date;
      default:
        throw new FormatException(`A date cannot be shown as ${internalType}`);
    }
  }

  override parseValue(value: ControlValue, internalType: string): ModelData {
    if (value === null || value === undefined || value === '') {
      return null;
    }
    const isText = this.getPrimitiveType(internalType) !== 'object';
    const date = isText ? this.oOutputFormat.parse(value) : value;
    if (!(date instanceof Date)) {
      throw new ParseValueException(this._getMessage('EnterLike', this.getPlaceholderText()));
    }
    return this.oInputFormat ? this.oInputFormat.format(date) : date;
  }

  override validateValue(value: unknown): void {
    const date = value === null ? null : this._fromModel(value);
    const minimum = this._fromModel(this.oConstraints.minimum);
    const maximum = this._fromModel(this.oConstraints.maximum);

    const messages: Record<string, string> = {};

    if (date && minimum && date < minimum) {
      messages.minimum = this._getMessage('EnterNotBefore', this.oOutputFormat.format(minimum));
    }
    if (date && maximum && date > maximum) {
      messages.maximum = this._getMessage('EnterNotAfter', this.oOutputFormat.format(maximum));
    }
    this._raiseViolations(messages);
  }

  _fromModel(value: unknown): Date | null {
    if (value === null || value === undefined) {
      return null;
    }
    return toValidDate(this.oInputFormat ? this.oInputFormat.parse(value) : value);
  }
}
export default DateType;

function toValidDate(value: unknown): Date | null {
  return value instanceof Date && !Number.isNaN(value.getTime()) ? value : null;
}
