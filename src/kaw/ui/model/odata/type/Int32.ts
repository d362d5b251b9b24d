/*
 * Narrows the whole numbers that Int accepts to those of 32 bits with a sign.
 */
import { declareClass } from '../../../base/declareClass.ts';
import { Int } from './Int.ts';

/** Edm.Int32; the model holds numbers. */
export class Int32 extends Int {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.Int32');
  }

  override getRange() {
    return { minimum: -2_147_483_648, maximum: 2_147_483_647 };
  }
}
export default Int32;
