import { NumberFormat, type NumberFormatOptions } from '../../../core/format/NumberFormat.ts';
import decimalText from '../../../core/format/number/decimalText.ts';
import { ValidateValueException } from '../../ValidateValueException.ts';
import { NumberType } from './NumberType.ts';

/** In texts of V2 services, numbers may end as in addresses: "12.5d". */
const SUFFIX = /[df]$/i;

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

  /** Services may send the numbers as texts. Of one that only begins with a number, as "1,234.5", none is taken. */
  override _toNumber(value: unknown): number | undefined {
    if (typeof value !== 'string') {
      return super._toNumber(value);
    }
    const number = Number.parseFloat(value);
    const isWhole = decimalText.isDecimalText(value.trim().replace(SUFFIX, ''));
    return isWhole || !Number.isFinite(number) ? number : undefined;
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
