import decimalText from './decimalText.ts';
import grouping from './grouping.ts';
import type { NumberFormatOptions } from './options.ts';
import rounding from './rounding.ts';

/** Writes the digits of a number: rounded, padded and grouped, with the locale's separators. */

export interface FractionDigits {
  min: number;
  max: number;
}

/** As wide as a digit, and as wide as a decimal separator. */
const FIGURE_SPACE = '\u2007';
const PUNCTUATION_SPACE = '\u2008';

const writeNumber = {
  /** A plain decimal text, rounded and filled up to the decimals that are to be seen. */
  round(value: string, { min, max }: FractionDigits, options: NumberFormatOptions): string {
    const exact =
      options.preserveDecimals || countDecimals(value) <= max
        ? value
        : rounding.roundPlain(value, max, options.roundingMode);
    const rounded = decimalText.trimTrailingZeros(exact, min);
    const decimals = countDecimals(rounded);
    const missing = '0'.repeat(Math.max(min - decimals, 0));
    const filled = missing && decimals === 0 ? `${rounded}.${missing}` : rounded + missing;

    return filled.startsWith('-') && !/[1-9]/.test(filled) ? filled.slice(1) : filled;
  },

  /** The localized text of a plain decimal text. */
  write(value: string, options: NumberFormatOptions): string {
    const { minIntegerDigits = 1, maxIntegerDigits = Infinity, decimalPadding } = options;
    const sign = value.startsWith('-') ? options.minusSign! : '';
    const [integer, fraction] = decimalText.split(value);

    if (integer !== '0' && integer.length > maxIntegerDigits) {
      return sign + '?'.repeat(maxIntegerDigits);
    }
    const isHidden = integer === '0' && minIntegerDigits === 0 && fraction !== '';
    const digits = isHidden ? '' : integer.padStart(minIntegerDigits, '0');

    return (
      sign +
      (options.groupingEnabled ? grouping.insert(digits, options) : digits) +
      (fraction && options.decimalSeparator! + fraction) +
      (decimalPadding ? getPadding(fraction.length, decimalPadding) : '')
    );
  },
};

function countDecimals(value: string): number {
  const point = value.indexOf('.');

  return point < 0 ? 0 : value.length - point - 1;
}

function getPadding(decimals: number, padding: number): string {
  const missing = FIGURE_SPACE.repeat(Math.max(padding - decimals, 0));

  return missing && decimals === 0 ? PUNCTUATION_SPACE + missing : missing;
}

export default writeNumber;
