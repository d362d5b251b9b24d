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

  override _write(number: number): string {
    return super._write(findShortest(number));
  }
}
export default Single;

/** Where 0.1 was typed, the model has 0.10000000149. Nine digits tell all numbers of single precision apart. */
function findShortest(number: number): number {
  const shorter = [6, 7, 8, 9].map((digits) => Number(number.toPrecision(digits)));
  return shorter.find((one) => Math.fround(one) === number) ?? number;
}
