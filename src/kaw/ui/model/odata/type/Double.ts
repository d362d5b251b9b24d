/*
 * Adds only its own name; FloatingPointType and its bases do the formatting, parsing and
 * validating.
 */
import { declareClass } from '../../../base/declareClass.ts';
import { FloatingPointType } from './FloatingPointType.ts';

/** Edm.Double; the model holds numbers. */
export class Double extends FloatingPointType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.Double');
  }
}
export default Double;
