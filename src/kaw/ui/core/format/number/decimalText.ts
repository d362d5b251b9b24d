/**
 * Arithmetic on decimal texts: an optional sign, digits, and optionally "." with more digits. They
 * hold what a double can't, so their digits are never read as a floating-point number. An exponent
 * ("1.5e3") is understood; results have none.
 */

/** Sign, integer digits, decimals, exponent. The exponent is written out in zeros, so it is short. */
const DECIMAL_TEXT = /^([-+]?)(?=\.?\d)(\d*)(?:\.(\d*))?(?:e([-+]?\d{1,3}))?$/i;

const decimalText = {
  isDecimalText(value: unknown): value is string {
    return typeof value === 'string' && DECIMAL_TEXT.test(value);
  },

  /** A number or decimal text without exponent, plus sign and leading zeros; null for all else. */
  toPlain(value: unknown): string | null {
    const text = String(value);

    return typeof value === 'number' && Number.isFinite(value) && !text.includes('e')
      ? text
      : shiftText(text, 0, false);
  },

  /** The digits of a plain decimal text before and behind its point. */
  split(plain: string): [integer: string, fraction: string] {
    const start = plain.startsWith('-') ? 1 : 0;
    const point = plain.indexOf('.');

    return point < 0
      ? [plain.slice(start), '']
      : [plain.slice(start, point), plain.slice(point + 1)];
  },

  /** Negative, zero or positive, by the exact values of two plain decimal texts. */
  compare(a: string, b: string): number {
    const decimals = Math.max(...[a, b].map((plain) => decimalText.split(plain)[1].length));
    const [first, second] = [a, b].map((plain) => BigInt(decimalText.scale(plain, decimals)));

    return first === second ? 0 : first < second ? -1 : 1;
  },

  /** The exact sum of a decimal text and a whole number, with the decimals that the text has. */
  add(value: string, amount: number): string {
    const plain = shiftText(value, 0, false)!;
    const decimals = decimalText.split(plain)[1].length;
    const sum = BigInt(plain.replace('.', '')) + BigInt(amount) * 10n ** BigInt(decimals);
    const digits = String(sum).replace('-', '');

    return placePoint(sum < 0n, digits, digits.length - decimals);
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

  /** A plain decimal text times a power of ten. */
  scale(plain: string, exponent: number): string {
    const [integer, fraction] = decimalText.split(plain);

    return placePoint(plain.startsWith('-'), integer + fraction, integer.length + exponent);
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
    const plain = shiftText(value, 0, true);

    return plain && !plain.includes('.') ? Number(plain) : undefined;
  },
};

function shiftText(value: string, places: number, isNormalized: boolean): string | null {
  const parts = DECIMAL_TEXT.exec(value);
  if (!parts) {
    return null;
  }
  const [, sign, integer = '', fraction = '', exponent = 0] = parts;
  const digits = integer + fraction;
  // zeros keep their decimals
  const isFixed = !isNormalized && places >= 0 && !/[1-9]/.test(digits);
  const point = integer.length + (isFixed ? 0 : Number(exponent) + places);
  const result = placePoint(sign === '-', digits, point);

  return isNormalized ? decimalText.trimTrailingZeros(result, 0) : result;
}

/** The number with these digits and its point before the one of an index, which may lie outside. */
function placePoint(isNegative: boolean, digits: string, index: number): string {
  const padded = index > 0 ? digits.padEnd(index, '0') : '0'.repeat(1 - index) + digits;
  const end = Math.max(index, 1);
  const integer = padded.slice(0, end).replace(/^0+(?=\d)/, '');
  const fraction = padded.slice(end);

  return (isNegative ? '-' : '') + integer + (fraction && `.${fraction}`);
}

export default decimalText;
