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
    const exact = options.preserveDecimals
      ? value
      : rounding.roundValue(value, max, options.roundingMode);
    const rounded = decimalText.trimTrailingZeros(exact, min);
    const [integer, fraction = ''] = rounded.split('.') as [string, string?];
    const filled = fraction.length < min ? `${integer}.${fraction.padEnd(min, '0')}` : rounded;

    return filled.startsWith('-') && !/[1-9]/.test(filled) ? filled.slice(1) : filled;
  },

  /** The localized text of a plain decimal text. */
  write(value: string, options: NumberFormatOptions): string {
    const isNegative = value.startsWith('-');
    const [integer, fraction = ''] = value.slice(isNegative ? 1 : 0).split('.') as [
      string,
      string?,
    ];
    const { minIntegerDigits = 1, maxIntegerDigits = Infinity } = options;
    const sign = isNegative ? options.minusSign! : '';

    if (integer !== '0' && integer.length > maxIntegerDigits) {
      return sign + '?'.repeat(maxIntegerDigits);
    }
    const digits =
      integer === '0' && minIntegerDigits === 0 && fraction
        ? ''
        : integer.padStart(minIntegerDigits, '0');

    return (
      sign +
      (options.groupingEnabled ? grouping.insert(digits, options) : digits) +
      (fraction && options.decimalSeparator! + fraction) +
      getPadding(fraction.length, options.decimalPadding)
    );
  },
};

function getPadding(decimals: number, padding = 0): string {
  const missing = FIGURE_SPACE.repeat(Math.max(padding - decimals, 0));

  return missing && decimals === 0 ? PUNCTUATION_SPACE + missing : missing;
}

export default writeNumber;
