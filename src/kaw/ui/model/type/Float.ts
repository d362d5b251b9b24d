/*
 * Supplies NumericType with a float format and rounds typed numbers to what that format shows.
 */
import { declareClass } from '../../base/declareClass.ts';
import { NumberFormat } from '../../core/format/NumberFormat.ts';
import type { ModelData } from '../Model.ts';
import type { TypeOptions } from '../SimpleType.ts';
import { NumericType } from './NumericType.ts';

/** Numbers with decimals. */
export class FloatType extends NumericType {
  static {
    declareClass(this, 'kaw.ui.model.type.Float');
  }

  declare oOutputFormat: NumberFormat;

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super(formatOptions, constraints);
    this.sName = 'Float';
  }

  override _createFormat(options: TypeOptions): NumberFormat {
    return NumberFormat.getFloatInstance(options);
  }

  /**
   * Keeps the model equal to what the field shows: where two decimals are shown, a typed 1.239 is
   * not stored with its third. Only texts pass here; numbers from a control stay unrounded.
   */
  override _parseText(text: string): ModelData {
    return this.oOutputFormat.roundAsShown(this.oOutputFormat.parse(text));
  }

  override _getInvalidKey(): string {
    return 'EnterNumber';
  }
}
export default FloatType;
