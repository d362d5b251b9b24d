/*
 * Specialises MeasureType for numbers with units: it supplies the unit formatter, built from the
 * options handed to _createFormat, and its own type name, and leaves the rest to the inherited
 * code.
 */
import { declareClass } from '../../base/declareClass.ts';
import { NumberFormat } from '../../core/format/NumberFormat.ts';
import type { TypeOptions } from '../SimpleType.ts';
import { MeasureType } from './MeasureType.ts';

/** A number with its unit. */
export class UnitType extends MeasureType {
  static {
    declareClass(this, 'kaw.ui.model.type.Unit');
  }

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super(formatOptions, constraints);
    this.sName = 'Unit';
  }

  override _createFormat(options: TypeOptions): NumberFormat {
    return NumberFormat.getUnitInstance(options);
  }
}
export default UnitType;
