import { declareClass } from '../../../base/declareClass.ts';
import { FloatingPointType } from './FloatingPointType.ts';

/** Edm.Single; the model holds numbers of single precision. */
export class Single extends FloatingPointType {
  static {
    declareClass(this, 'kaw.ui.model.odata.type.Single');
  }

  override _toPrecision(number: number): number {
    return Math.fround(number);
  }
}
export default Single;
