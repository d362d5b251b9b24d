/**
 * Arithmetic on decimal texts: an optional sign, digits, and optionally "." with more digits. They
 * hold what a double can't, so their digits are never read as a floating-point number. An exponent
 * ("1.5e3") is understood; results have none.
 */

const DECIMAL_TEXT = /^[-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?$/i;

const decimalText = {
  isDecimalText(value: unknown): value is string {
    return typeof value === 'string' && DECIMAL_TEXT.test(value);
  },

  /** The text without exponent, plus sign and leading zeros. */
  toPlain(value: string): string {
    return /^-?[1-9]\d*(?:\.\d+)?$/.test(value) ? value : shiftText(value, 0, false);
  },

  /** The exact sum of a decimal text and a whole number, with the decimals that the text has. */
  add(value: string, amount: number): string {
    const [integer, fraction = ''] = value.split('.') as [string, string?];
    const unit = 10n ** BigInt(fraction.length);
    const sum = BigInt(integer + fraction) + BigInt(amount) * unit;
    const digits = String(sum < 0n ? -sum : sum).padStart(fraction.length + 1, '0');
    const point = digits.length - fraction.length;

    return (sum < 0n ? '-' : '') + digits.slice(0, point) + (fraction && `.${digits.slice(point)}`);
  },

  /**
   * Moves the decimal point to the right, or to the left for a negative number of places. A number
   * gives a number and a text a text; anything else gives null.
   */
  shift<T>(value: T, places: number, isNormalized = false): T | null {
    if (typeof value === 'number') {
      const [mantissa, exponent = 0] = String(value).split('e');
      return Number(`${mantissa}e${Number(exponent) + places}`) as T;
    }
    return typeof value === 'string' ? (shiftText(value, places, isNormalized) as T) : null;
  },

  /** Drops zeros at the end of the decimals, but keeps a minimum of decimals. */
  trimTrailingZeros(value: string, minimum: number): string {
    const point = value.indexOf('.');
    if (point < 0 || !value.endsWith('0')) {
      return value;
    }
    let end = value.length;
    while (value[end - 1] === '0' && end - 1 - point > minimum) {
      end--;
    }

    return value.slice(0, end - 1 === point ? point : end);
  },

  /** The whole number that a text stands for; undefined if it has decimals or is no number. */
  toWholeNumber(value: string): number | undefined {
    const plain = decimalText.isDecimalText(value) && shiftText(value, 0, true);

    return plain && !plain.includes('.') ? Number(plain) : undefined;
  },
};

function shiftText(value: string, places: number, isNormalized: boolean): string {
  const [mantissa, exponent = 0] = value.toLowerCase().split('e') as [string, string?];
  const sign = mantissa.startsWith('-') ? '-' : '';
  const [integer, fraction = ''] = mantissa.replace(/^[-+]/, '').split('.') as [string, string?];

  if (!isNormalized && places >= 0 && !/[1-9]/.test(mantissa)) {
    return sign + withoutLeadingZeros(integer) + (fraction && `.${fraction}`);
  }
  const point = integer.length + Number(exponent) + places;
  const digits = (point <= 0 ? '0'.repeat(1 - point) : '') + integer + fraction;
  const split = Math.max(point, 1);
  const decimals = digits.slice(split);
  const kept = isNormalized ? decimals.replace(/0+$/, '') : decimals;

  return (
    sign + withoutLeadingZeros(digits.slice(0, split).padEnd(split, '0')) + (kept && `.${kept}`)
  );
}

function withoutLeadingZeros(digits: string): string {
  return digits.replace(/^0+(?=\d)/, '') || '0';
}

export default decimalText;
