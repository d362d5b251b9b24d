/*
 * Carries decimal values as texts from the model to the control and back, so that no digit is lost
 * in a number. Formatting to text and parsing go through a format that works on texts, and
 * `toPlain` brings what was parsed into the form of the model. `validateValue` then measures the
 * digits against `precision` and `scale`. Only properties that want a number get one, by way of
 * `_toNumber`.
 */
import { declareClass } from '../../../base/declareClass.ts';
import { NumberFormat, type NumberFormatOptions } from '../../../core/format/NumberFormat.ts';
import decimalText from '../../../core/format/number/decimalText.ts';
import formatOptions from '../../../core/format/number/options.ts';
import { ValidateValueException } from '../../ValidateValueException.ts';
import { NumberType } from './NumberType.ts';
import type { ODataType } from './ODataType.ts';
import { EdmString } from './String.ts';

/**
 * Edm.Decimal; the model holds decimal texts, as a number has not enough digits. The constraint `precision`
 * limits all digits, `scale` those behind the point, unless it is "variable".
 */
export class Decimal extends NumberType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.Decimal');
  }

  override _createFormat(options: NumberFormatOptions): NumberFormat {
    // "variable" and none at all are no numbers: then a service may send any decimals
    const scale = Number(this.oConstraints.scale);
    const decimals = Number.isNaN(scale)
      ? {}
      : { minFractionDigits: scale, maxFractionDigits: scale };
    // The order matters: format options override the decimals taken from `scale`, but nothing can
    // turn off `parseAsString`.
    return NumberFormat.getFloatInstance({ ...decimals, ...options, parseAsString: true });
  }

  override _getInvalidKey(): string {
    return 'EnterNumber';
  }

  /** A key stays as the service has written it. With a scale of 2, that may be "19" here and "19.00" there. */
  override forKeys(): ODataType {
    const { nullable } = this.oConstraints;
    // Made once per type. The string type gets the `isSameKey` from below as its own, so two
    // spellings of one number still match as keys.
    this._forKeys ??= Object.assign(new EdmString(undefined, { nullable }), { isSameKey });
    return this._forKeys;
  }

  override formatValue(value: unknown, internalType: string): unknown {
    const isText = this.getPrimitiveType(internalType) === 'string';
    // Texts go straight to the format. The way through the base would make them numbers first and
    // round long ones.
    return isText && decimalText.isDecimalText(value)
      ? this.getFormat().format(value)
      : super.formatValue(value, internalType);
  }

  override parseValue(value: unknown, internalType: string): string | null {
    return decimalText.toPlain(super.parseValue(value, internalType));
  }

  override validateValue(value: unknown): void {
    if (value === null && this.isNullable()) {
      return;
    }
    // Only texts pass: a number is refused even though `formatValue` can show it.
    const plain = typeof value === 'string' && decimalText.toPlain(value);
    if (!plain) {
      throw new ValidateValueException(this._getMessage('EnterNumber'));
    }

    const [integer, fraction] = decimalText.split(decimalText.trimTrailingZeros(plain, 0));
    const { scale } = this;
    const precision =
      formatOptions.readDigits(this.oConstraints.precision) ?? Number.POSITIVE_INFINITY;
    // Precision 5 with scale 2 leaves 3 digits before the point, so 1234 is refused with the limit
    // 999.99. A variable scale reserves none. Without a precision this is infinite, the check
    // below can't fail, and `repeat` is never reached with Infinity.
    const integerDigits = precision - (Number.isFinite(scale) ? scale : 0);
    if (integer !== '0' && integer.length > integerDigits) {
      const isNegative = plain.startsWith('-');
      const limit = `${isNegative ? '-' : ''}${'9'.repeat(integerDigits)}.${'9'.repeat(precision - integerDigits)}`;
      const key = isNegative ? 'EnterNumberMin' : 'EnterNumberMax';
      throw new ValidateValueException(this._getMessage(key, this.getFormat().format(limit)));
    }
    // A lone 0 before the point uses up no precision. With precision 5 and a variable scale,
    // 123.456 may keep 5 - 3 = 2 decimals and the message shows 123.45, while 0.12345 passes.
    const decimals = Math.min(scale, precision - (integer === '0' ? 0 : integer.length));
    if (fraction.length > decimals) {
      const example = `${integer}.${fraction.slice(0, decimals)}`;
      throw new ValidateValueException(
        this._getMessage('EnterLike', this.getFormat().format(example)),
      );
    }
  }

  /** Services that send numbers are understood as well. */
  override _toNumber(value: unknown): number | undefined {
    return decimalText.isDecimalText(value) ? Number(value) : super._toNumber(value);
  }

  private get scale(): number {
    const { scale } = this.oConstraints;
    return scale === 'variable' ? Number.POSITIVE_INFINITY : (formatOptions.readDigits(scale) ?? 0);
  }
}

function isSameKey(first: unknown, second: unknown): boolean {
  const [one, other] = [first, second].map(decimalText.toPlain);
  // A value without a plain decimal form equals nothing, not even another such value.
  return one !== null && other !== null && decimalText.compare(one, other) === 0;
}

export default Decimal;
