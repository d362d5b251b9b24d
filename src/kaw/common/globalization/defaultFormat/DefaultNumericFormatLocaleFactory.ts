/*
 * Answers for format names that ask for the locale's number format, and gives its code with the
 * decimals that the name sets.
 */
import GlobalizationNumericConstant from '../GlobalizationNumericConstant.ts';
import { FixedSymbolsLocaleFactory } from './FixedSymbolsLocaleFactory.ts';

/** The locale's default format of numbers. */
export class DefaultNumericFormatLocaleFactory extends FixedSymbolsLocaleFactory {
  static readonly FORMAT_NAME = 'KAW_DEFAULT_NUMBER_FORMAT';

  static isDefaultNumberFormat(name: string): boolean {
    // "KAW_DEFAULT_NUMBER_FORMAT;0.00" matches as well as the bare name; a longer name without the
    // ";" does not.
    return FixedSymbolsLocaleFactory.isNamed(name, DefaultNumericFormatLocaleFactory.FORMAT_NAME);
  }

  getDefaultNumericFormat(): string {
    return this.withDecimals(GlobalizationNumericConstant.getDefaultNumberFormat());
  }
}

export default DefaultNumericFormatLocaleFactory;
