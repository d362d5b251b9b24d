import escapeRegExp from '../../../../base/strings/escapeRegExp.ts';
import type { NumberFormatOptions } from './options.ts';

/** Groups of digits: "12,345,678", or "1,23,45,678" where the last group is longer than the others. */
const grouping = {
  insert(digits: string, options: NumberFormatOptions): string {
    const { groupingSize = 0, groupingSeparator = '' } = options;
    const groups: string[] = [];
    let end = digits.length;
    let size = options.groupingBaseSize || groupingSize;

    while (size > 0 && end > size) {
      groups.unshift(digits.slice(end - size, end));
      end -= size;
      size = groupingSize;
    }

    return groups.length > 0 ? [digits.slice(0, end), ...groups].join(groupingSeparator) : digits;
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
    const digits = text.replace(/^-/, '').replace(/^0+(?=\d)/, '');
    if (digits.startsWith('0') || digits.startsWith(separator)) {
      return false;
    }
    const mantissa = canHaveExponent ? digits.split(/e/i)[0]! : digits;
    const hasDecimals = decimalSeparator !== separator && mantissa.includes(decimalSeparator);
    const integer = hasDecimals ? mantissa.split(decimalSeparator)[0]! : mantissa;
    const groups = integer.split(separator);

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
    const separator = escapeRegExp(groupingSeparator);
    const last = `${separator}\\d{${groupingBaseSize || size}}`;

    return new RegExp(`^(?:\\d+|\\d{1,${size}}(?:${separator}\\d{${size}})*${last})$`);
  },
};

export default grouping;
