/*
 * Narrows the whole numbers that Int accepts to 0 through 255, both ends included.
 */
import { declareClass } from '../../../base/declareClass.ts';
import { Int } from './Int.ts';

/** Edm.Byte; the model holds numbers. */
export class Byte extends Int {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.Byte');
  }

  override getRange() {
    return { minimum: 0, maximum: 255 };
  }
}
export default Byte;
