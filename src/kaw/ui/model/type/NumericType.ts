/**
 * The base of the types for numbers. They are written and read in the user's language; the format
 * option `source` describes a text in the place of a number in the model. Constraints: minimum and
 * maximum.
 */
import { declareClass } from '../../base/declareClass.ts';
import { FormatException } from '../FormatException.ts';
import type { ModelData } from '../Model.ts';
import { ParseValueException } from '../ParseValueException.ts';
import type { ControlValue, ModelFormat, TypeOptions } from '../SimpleType.ts';
import { FormattedType } from './FormattedType.ts';

/** Texts in the model don't follow the language of the user. */
const SOURCE_OPTIONS = {
  groupingEnabled: false,
  groupingSeparator: ',',
  decimalSeparator: '.',
  minusSign: '-',
  plusSign: '+',
};

export abstract class NumericType extends FormattedType {
  static {
    declareClass(this, 'kaw.ui.model.type.NumericType', { metadata: { abstract: true } });
  }

  /** Writes and reads the texts that the user sees. */
  declare oOutputFormat: ModelFormat;

  abstract _createFormat(options: TypeOptions): ModelFormat;
  /** The key of the message for an input that is no such number. */
  abstract _getInvalidKey(): string;

  override _createFormats(): void {
    const { source, ...options } = this.oFormatOptions;
    this.oOutputFormat = this._createFormat(options);
    this.oInputFormat = source && this._createFormat({ ...SOURCE_OPTIONS, ...source });
  }

  override formatValue(value: unknown, internalType: string): ControlValue {
    if (value === null || value === undefined || value === '') {
      return null;
    }

    const number = this._fromModel(value);
    if (number === null || Number.isNaN(Number(number))) {
      throw new FormatException(`"${value}" is no number`);
    }
    switch (this.getPrimitiveType(internalType)) {
      case 'string':
        return this.oOutputFormat.format(number);
      case 'int':
        return Math.floor(Number(number));
      case 'float':
        return Number(number);
      case 'any':
        return number;
      default:
        throw new FormatException(`A number cannot be shown as ${internalType}`);
    }
  }

  override parseValue(value: unknown, internalType: string): ModelData {
    if (value === null || value === undefined) {
      return null;
    }
    const isText = this.getPrimitiveType(internalType) === 'string';
    if (isText && value === '' && this.oFormatOptions.emptyString === undefined) {
      return null;
    }
    const number = isText ? this._parseText(value as string) : value;
    if (number !== null && (number === undefined || Number.isNaN(Number(number)))) {
      throw new ParseValueException(this._getMessage(this._getInvalidKey()));
    }
    return this.oInputFormat && number !== null ? this.oInputFormat.format(number) : number;
  }

  _parseText(text: string): ModelData {
    return this.oOutputFormat.parse(text);
  }

  override validateValue(value: unknown): void {
    const { minimum, maximum } = this.oConstraints;
    const number = value === null ? null : this._fromModel(value);
    const messages: Record<string, string> = {};

    if (number !== null && number < minimum) {
      messages.minimum = this._getMessage('EnterNumberMin', this.oOutputFormat.format(minimum));
    }
    if (number !== null && number > maximum) {
      messages.maximum = this._getMessage('EnterNumberMax', this.oOutputFormat.format(maximum));
    }
    this._raiseViolations(messages);
  }

  _fromModel(value: unknown): ModelData {
    return this.oInputFormat ? this.oInputFormat.parse(value) : value;
  }
}
export default NumericType;
