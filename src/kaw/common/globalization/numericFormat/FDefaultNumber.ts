import { FNumber } from './FNumber.ts';

/** The numeric section of the default formats: without decimals it shows no decimal separator. */
export class FDefaultNumber extends FNumber {
  protected override showFraction(fraction: string): string {
    const text = super.showFraction(fraction);
    const rest = text.slice(this.displayLocaleInfo.decimalSeparator().length);
    return /^\d/.test(rest) ? text : rest;
  }
}

export default FDefaultNumber;
