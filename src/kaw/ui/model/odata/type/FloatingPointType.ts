import { NumberFormat, type NumberFormatOptions } from '../../../core/format/NumberFormat.ts';
import { ValidateValueException } from '../../ValidateValueException.ts';
import { NumberType } from './NumberType.ts';

/** Edm.Double and Edm.Single, which differ in the precision of their values. */
export abstract class FloatingPointType extends NumberType {
  /** The nearest value that the type can hold. */
  abstract _toPrecision(value: number): number;

  override _createFormat(options: NumberFormatOptions): NumberFormat {
    const isCompact = options.style === 'short' || options.style === 'long';

    return NumberFormat.getFloatInstance({ preserveDecimals: !isCompact, ...options });
  }

  override formatValue(value: unknown, internalType: string): unknown {
    if (value === null || value === undefined) {
      return null;
    }
    const primitiveType = this.getPrimitiveType(internalType);
    if (primitiveType === 'any') {
      return value;
    }
    if (typeof value !== 'number' && typeof value !== 'string') {
      throw this._illegalValue(value);
    }
    const number = typeof value === 'number' ? value : Number.parseFloat(value);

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

  override parseValue(value: any, internalType: string): number | null {
    const emptyValue = this.getEmptyValue(value, true);
    if (emptyValue !== undefined) {
      return emptyValue as 0 | null;
    }

    switch (this.getPrimitiveType(internalType)) {
      case 'string':
        return this._toPrecision(this._parseText(value, 'EnterNumber'));
      case 'int':
      case 'float':
        return this._toPrecision(value);
      default:
        throw this._cannotParseFrom(internalType);
    }
  }

  override validateValue(value: unknown): void {
    if (value === null ? !this.isNullable() : typeof value !== 'number') {
      throw new ValidateValueException(this._getMessage('EnterNumber'));
    }
  }

  /** Very large and very small numbers are written with an exponent. */
  private _write(number: number): string {
    const absolute = Math.abs(number);
    const format = this.getFormat();

    if (number === 0 || Number.isNaN(number) || (absolute >= 1e-4 && absolute < 1e15)) {
      return format.format(number);
    }
    const { decimalSeparator, plusSign, minusSign } = format.oFormatOptions;

    return number
      .toExponential()
      .replace('e', '\u00a0E')
      .replace('.', () => decimalSeparator!)
      .replace('+', () => plusSign!)
      .replace('-', () => minusSign!);
  }
}
export default FloatingPointType;
