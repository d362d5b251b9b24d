import { declareClass } from '../../base/declareClass.ts';
import { NumberFormat } from '../../core/format/NumberFormat.ts';
import { ParseValueException } from '../ParseValueException.ts';
import type { TypeOptions } from '../SimpleType.ts';
import { MeasureType } from './MeasureType.ts';

const THREE_DECIMALS = /[1-9]\d{0,2}[.,]\d{3}(?!\d)/;

/** An amount with its currency code. */
export class CurrencyType extends MeasureType {
  static {
    declareClass(this, 'kaw.ui.model.type.Currency');
  }

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super(formatOptions, constraints);
    this.sName = 'Currency';
  }

  override _createFormat(options: TypeOptions): NumberFormat {
    return NumberFormat.getCurrencyInstance(options);
  }

  /**
   * Three decimals where the currency has fewer are thousands in another language, as in the "$12,500" that is pasted
   * into a German page.
   */
  override _checkText(text: string, amount: number, currency: string): void {
    const isSmall = Math.abs(amount) < 1000;
    if (isSmall && THREE_DECIMALS.test(text) && !this.showsThreeDecimals(currency)) {
      const example = this.oOutputFormat.format(1234, currency);
      throw new ParseValueException(this._getMessage('EnterLike', example));
    }
  }

  private showsThreeDecimals(code: string): boolean {
    return this.oOutputFormat.roundAsShown(0.125, code) === 0.125;
  }
}
export default CurrencyType;
