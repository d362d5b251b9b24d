import { NumberFormat, type NumberFormatOptions } from '../../../core/format/NumberFormat.ts';
import { ValidateValueException } from '../../ValidateValueException.ts';
import { NumberType } from './NumberType.ts';

/** Edm.Double and Edm.Single, which differ in the precision of their values. */
export abstract class FloatingPointType extends NumberType {
  override _createFormat(options: NumberFormatOptions): NumberFormat {
    const isCompact = options.style === 'short' || options.style === 'long';

    return NumberFormat.getFloatInstance({ preserveDecimals: !isCompact, ...options });
  }

  override _getInvalidKey(): string {
    return 'EnterNumber';
  }

  override validateValue(value: unknown): void {
    if (value === null ? !this.isNullable() : typeof value !== 'number') {
      throw new ValidateValueException(this._getMessage('EnterNumber'));
    }
  }

  /** Services may send the numbers as texts. */
  override _toNumber(value: unknown): number | undefined {
    return typeof value === 'string' ? Number.parseFloat(value) : super._toNumber(value);
  }

  /** Very large and very small numbers are written with an exponent. */
  override _write(number: number): string {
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
