import escapeRegExp from '../../../../base/strings/escapeRegExp.ts';
import type { NumberFormatOptions } from './options.ts';

/** Groups of digits: "12,345,678", or "1,23,45,678" where the last group is longer than the others. */
const grouping = {
  insert(digits: string, options: NumberFormatOptions): string {
    const { groupingSize = 0, groupingBaseSize, groupingSeparator = '' } = options;
    const last = digits.length - (groupingBaseSize || groupingSize);
    if (last <= 0 || !(groupingSize > 0)) {
      return digits;
    }
    let end = last % groupingSize || groupingSize;
    let result = digits.slice(0, end);

    for (; end < last; end += groupingSize) {
      result += groupingSeparator + digits.slice(end, end + groupingSize);
    }

    return result + groupingSeparator + digits.slice(last);
  },

  /** Whether the separators of an input stand where they can. */
  check(
    text: string,
    options: NumberFormatOptions,
    canHaveExponent: boolean,
    getStrictTest: () => RegExp,
  ): boolean {
    const { groupingSeparator: separator, decimalSeparator = '', groupingSize = 0 } = options;

    if (!separator || !text.includes(separator)) {
      return true;
    }
    const unsigned = text.replace(/^-/, '');
    // the space before an exponent separates no groups
    const mantissa = canHaveExponent ? unsigned.split(/ ?e/i)[0]! : unsigned;
    const hasDecimals = decimalSeparator !== separator && mantissa.includes(decimalSeparator);
    const digits = hasDecimals ? mantissa.split(decimalSeparator)[0]! : mantissa;
    const integer = digits.replace(/^0+(?=\d)/, '');
    const groups = integer.split(separator);
    // only a number that is filled up to its least digits begins with a group of zeros
    const isFilledUp = digits.replaceAll(separator, '').length === options.minIntegerDigits;

    if (groups[0] === '' || (groups[0] === '0' && !isFilledUp)) {
      return false;
    }
    if (
      groups.length === 2 &&
      !hasDecimals &&
      groups[1]!.length !== (options.groupingBaseSize || groupingSize)
    ) {
      return false;
    }
    return !options.strictGroupingValidation || getStrictTest().test(integer);
  },

  /** Matches integer digits in which every group has its length. */
  createStrictTest(options: NumberFormatOptions): RegExp {
    const { groupingSize: size = 0, groupingBaseSize, groupingSeparator = '' } = options;
    if (!(size > 0)) {
      return /^\d+$/;
    }
    const separator = escapeRegExp(groupingSeparator);
    const last = `${separator}\\d{${groupingBaseSize || size}}`;

    return new RegExp(`^(?:\\d+|\\d{1,${size}}(?:${separator}\\d{${size}})*${last})$`);
  },
};

export default grouping;
