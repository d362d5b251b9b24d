import type { DateFormat } from './DateFormat.ts';
import DateParsing, { type ParsedPart, type ParseState } from './DateParsing.ts';
import type { FieldPart } from './DatePattern.ts';

/** Writes and reads the numbers in dates. */

const DateNumbers = {
  write(value: number, digits: number): string {
    const text = String(value);
    return text.length >= digits ? text : text.padStart(digits, '0');
  },

  /**
   * Hands the number at the start of the text to the field, which answers what it says about the
   * date. `isInRange` counts in strict reading only.
   */
  read(
    text: string,
    part: FieldPart,
    format: DateFormat,
    state: ParseState,
    maxDigits: number,
    toValue: (value: number, digits: number) => ParsedPart,
    isInRange: (value: number, digits: number) => boolean = () => true,
  ): ParsedPart {
    const digits = DateParsing.findNumbers(text, maxDigits);
    if (digits === '' || (state.exactLength && digits.length < maxDigits)) {
      return { valid: DateParsing.checkValid(part.type, true, format) };
    }
    // "123:00" is no three past twelve
    if (!state.exactLength && /\d/.test(text.charAt(digits.length))) {
      return { valid: false };
    }
    const value = Number(digits);
    return {
      ...toValue(value, digits.length),
      length: digits.length,
      valid: !state.strict || isInRange(value, digits.length),
    };
  },
};

export default DateNumbers;
