/*
 * Answers for format names that ask for the locale's currency format, and gives its code with the
 * decimals that the name sets.
 */
import GlobalizationNumericConstant from '../GlobalizationNumericConstant.ts';
import { FixedSymbolsLocaleFactory } from './FixedSymbolsLocaleFactory.ts';

/** The locale's default format of amounts of money. */
export class DefaultCurrencyFormatLocaleFactory extends FixedSymbolsLocaleFactory {
  static readonly FORMAT_NAME = 'KAW_DEFAULT_CURRENCY_FORMAT';

  static isDefaultCurrencyFormat(name: string): boolean {
    return FixedSymbolsLocaleFactory.isNamed(name, DefaultCurrencyFormatLocaleFactory.FORMAT_NAME);
  }

  getDefaultCurrencyFormat(): string {
    // A name ending in ";0.0" turns "¤#,##0.00" into "¤#,##0.0"; one ending in ";0" drops the
    // decimals.
    return this.withDecimals(GlobalizationNumericConstant.getDefaultCurrencyFormat());
  }
}

export default DefaultCurrencyFormatLocaleFactory;
