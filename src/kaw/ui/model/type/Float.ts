import { declareClass } from '../../base/declareClass.ts';
import { NumberFormat } from '../../core/format/NumberFormat.ts';
import type { ModelFormat, TypeOptions } from '../SimpleType.ts';
import { NumericType } from './NumericType.ts';

/** Numbers with decimals. */
export class FloatType extends NumericType {
  static {
    declareClass(this, 'kaw.ui.model.type.Float');
  }

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super(formatOptions, constraints);
    this.sName = 'Float';
  }

  override _createFormat(options: TypeOptions): ModelFormat {
    return NumberFormat.getFloatInstance(options);
  }

  override _getInvalidKey(): string {
    return 'EnterNumber';
  }
}
export default FloatType;
