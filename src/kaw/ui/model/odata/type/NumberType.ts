import type { NumberFormat, NumberFormatOptions } from '../../../core/format/NumberFormat.ts';
import { FormatException } from '../../FormatException.ts';
import type { ModelData } from '../../Model.ts';
import { ParseValueException } from '../../ParseValueException.ts';
import type { ControlValue, TypeOptions } from '../../SimpleType.ts';
import { ODataType } from './ODataType.ts';

/** As the service writes it: 1000, where people read 1,000. */
const PLAIN = {
  groupingEnabled: false,
  groupingSeparator: ',',
  decimalSeparator: '.',
  minusSign: '-',
};

/**
 * The base of the number types: their format, which follows the language, and the ways between a
 * number in the model and a property of a control.
 */
export abstract class NumberType extends ODataType {
  declare oFormat: NumberFormat | null;
  declare _forKeys: ODataType | undefined;

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super();
    this.oFormat = null;
    this._setUp(formatOptions, constraints);
  }

  abstract _createFormat(options: NumberFormatOptions): NumberFormat;
  /** The key of the message for an input that is no number of the type. */
  abstract _getInvalidKey(): string;

  override getFormat(): NumberFormat {
    if (!this.oFormat) {
      const { parseEmptyValueToZero, ...options } = this.oFormatOptions ?? {};
      this.oFormat = this._createFormat({ groupingEnabled: true, ...options });
    }
    return this.oFormat;
  }

  override forKeys(): ODataType {
    const Type = this.constructor as new (...args: TypeOptions[]) => NumberType;
    this._forKeys ??= new Type({ ...this.oFormatOptions, ...PLAIN }, this.oConstraints);
    return this._forKeys;
  }

  override _handleLocalizationChange(): void {
    this.oFormat = null;
  }

  override formatValue(value: unknown, internalType: string): unknown {
    if (value === null || value === undefined) {
      return null;
    }
    const primitiveType = this.getPrimitiveType(internalType);
    if (primitiveType === 'any') {
      return value;
    }
    const number = this._toNumber(value);
    if (number === undefined) {
      throw new FormatException(`Illegal ${this.getName()} value: ${value}`);
    }

    switch (primitiveType) {
      case 'float':
        return number;
      case 'int':
        return Math.floor(number);
      case 'string':
        return this._write(number);
      default:
        throw this._cannotFormatTo(internalType);
    }
  }

  override parseValue(value: ControlValue, internalType: string): unknown {
    const emptyValue = this.getEmptyValue(value, true);
    if (emptyValue !== undefined) {
      return emptyValue;
    }

    switch (this.getPrimitiveType(internalType)) {
      case 'string':
        return this._toPrecision(this._parseText(value));
      case 'int':
      case 'float':
        return this._toPrecision(value);
      default:
        throw this._cannotParseFrom(internalType);
    }
  }

  /** The number of a model value; undefined for a value that the type can't have. */
  _toNumber(value: unknown): number | undefined {
    return typeof value === 'number' ? value : undefined;
  }

  _write(number: number): string {
    return this.getFormat().format(number);
  }

  /** The value that the type holds for a number. */
  _toPrecision(number: number): number {
    return number;
  }

  /** The number of an input text; raises the message for one that is no number of the type. */
  _parseText(text: string): ModelData {
    const number = this.getFormat().parse(text);

    if (number === undefined || Number.isNaN(number)) {
      throw new ParseValueException(this._getMessage(this._getInvalidKey()));
    }
    return number;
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
