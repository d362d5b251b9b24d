import type { NumberFormat, NumberFormatOptions } from '../../../core/format/NumberFormat.ts';
import { FormatException } from '../../FormatException.ts';
import { ParseValueException } from '../../ParseValueException.ts';
import type { TypeOptions } from '../../SimpleType.ts';
import { ODataType } from './ODataType.ts';

/** What the number types share: the format, which follows the language, and the errors. */
export abstract class NumberType extends ODataType {
  declare oFormat: NumberFormat | null;

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super();
    this.oFormat = null;
    this._setUp(formatOptions, constraints);
  }

  abstract _createFormat(options: NumberFormatOptions): NumberFormat;

  override getFormat(): NumberFormat {
    if (!this.oFormat) {
      const { parseEmptyValueToZero, ...options } = this.oFormatOptions ?? {};
      this.oFormat = this._createFormat({ groupingEnabled: true, ...options });
    }
    return this.oFormat;
  }

  override _handleLocalizationChange(): void {
    this.oFormat = null;
  }

  /** The number of an input text; raises the message for one that is no number of the type. */
  _parseText(text: string, messageKey: string): any {
    const number = this.getFormat().parse(text);

    if (number === undefined || Number.isNaN(number)) {
      throw new ParseValueException(this._getMessage(messageKey));
    }
    return number;
  }

  _illegalValue(value: unknown): FormatException {
    return new FormatException(`Illegal ${this.getName()} value: ${value}`);
  }

  _cannotFormatTo(internalType: string): FormatException {
    return new FormatException(`Don't know how to format ${this.getName()} to ${internalType}`);
  }

  _cannotParseFrom(internalType: string): ParseValueException {
    return new ParseValueException(
      `Don't know how to parse ${this.getName()} from ${internalType}`,
    );
  }
}
export default NumberType;
