/*
 * Declares a structured type with two integer settings, row and column, each 3 by default; the
 * static block runs once, as the module loads, before an instance can be built.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Datatransform_dataSampling_grid extends BaseStructuredType {
  static {
    declareType(this, 'Datatransform_dataSampling_grid', {
      properties: {
        row: { type: 'int', defaultValue: 3 },
        column: { type: 'int', defaultValue: 3 },
      },
    });
  }

  constructor(...args: Arguments<Datatransform_dataSampling_grid>) {
    super(...args);
  }
}
export default Datatransform_dataSampling_grid;
