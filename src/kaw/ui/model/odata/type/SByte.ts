/*
 * Narrows the whole numbers that Int accepts to -128 through 127, both ends included.
 */
import { declareClass } from '../../../base/declareClass.ts';
import { Int } from './Int.ts';

/** Edm.SByte; the model holds numbers. */
export class SByte extends Int {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.SByte');
  }

  override getRange() {
    return { minimum: -128, maximum: 127 };
  }
}
export default SByte;
