/*
 * Narrows the whole numbers that Int accepts to those of 16 bits with a sign.
 */
import { declareClass } from '../../../base/declareClass.ts';
import { Int } from './Int.ts';

/** Edm.Int16; the model holds numbers. */
export class Int16 extends Int {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.Int16');
  }

  override getRange() {
    return { minimum: -32_768, maximum: 32_767 };
  }
}
export default Int16;
