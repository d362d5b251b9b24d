import { declareClass } from '../../base/declareClass.ts';
import { NumberFormat } from '../../core/format/NumberFormat.ts';
import type { TypeOptions } from '../SimpleType.ts';
import { MeasureType } from './MeasureType.ts';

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
}
export default CurrencyType;
