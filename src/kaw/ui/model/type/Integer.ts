/*
 * Supplies NumericType with the integer format and the message for inputs that give no number;
 * conversion, limits and the handling of empty values are inherited. Typed texts are taken as the
 * format parses them, with no rounding step.
 */
import { declareClass } from '../../base/declareClass.ts';
import { NumberFormat } from '../../core/format/NumberFormat.ts';
import type { ModelFormat, TypeOptions } from '../SimpleType.ts';
import { NumericType } from './NumericType.ts';

/** Whole numbers. */
export class IntegerType extends NumericType {
  static {
    declareClass(this, 'kaw.ui.model.type.Integer');
  }

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super(formatOptions, constraints);
    this.sName = 'Integer';
  }

  override _createFormat(options: TypeOptions): ModelFormat {
    return NumberFormat.getIntegerInstance(options);
  }

  override _getInvalidKey(): string {
    return 'EnterInt';
  }
}
export default IntegerType;
