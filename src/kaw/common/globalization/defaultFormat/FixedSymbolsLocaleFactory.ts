import GlobalizationNumericConstant from '../GlobalizationNumericConstant.ts';
import { FDefaultNumber } from '../numericFormat/FDefaultNumber.ts';
import { FLocalization } from '../numericFormat/FLocalization.ts';
import type { FNumber } from '../numericFormat/FNumber.ts';
import type { NumericLocaleFactory } from './localeFactories.ts';
import type { NumericLocaleInfo } from './NumericLocaleInfo.ts';
import { NumericParseLocaleInfoImpl } from './NumericParseLocaleInfoImpl.ts';

/**
 * The base of the default formats of numbers and amounts, whose codes have "¤" for the currency. The
 * name of such a format may go on with ";" and a code such as "0.00", which sets its decimals.
 */
export class FixedSymbolsLocaleFactory implements NumericLocaleFactory {
  private readonly decimalFormat: string;

  protected static isNamed(name: string, formatName: string): boolean {
    return name === formatName || name.startsWith(`${formatName};`);
  }

  constructor(name: string) {
    this.decimalFormat = name.split(';')[1] ?? '';
  }

  getNumericParseLocaleInfo(): NumericLocaleInfo {
    return new NumericParseLocaleInfoImpl(
      GlobalizationNumericConstant.getParseThousandSeparator(),
      GlobalizationNumericConstant.getParseDecimalSeparator(),
      GlobalizationNumericConstant.getParseCurrencySymbol(),
    );
  }

  getNumericDisplayLocaleInfo(): NumericLocaleInfo {
    return FLocalization.getInstance().numericDisplayLocaleInfo();
  }

  createFNumber(): FNumber {
    return new FDefaultNumber(this.getNumericParseLocaleInfo(), this.getNumericDisplayLocaleInfo());
  }

  protected withDecimals(code: string | null): string {
    const decimals = /\.[0#?]+/g;
    const wanted = this.decimalFormat.match(decimals)?.[0] ?? '';
    return (this.decimalFormat ? code?.replace(decimals, wanted) : code) ?? '';
  }
}

export default FixedSymbolsLocaleFactory;
