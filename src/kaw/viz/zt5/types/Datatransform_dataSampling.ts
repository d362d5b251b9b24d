/*
 * Declares the sampling of dense data, with a switch, two numbers and a grid part for further
 * settings.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Datatransform_dataSampling extends BaseStructuredType {
  static {
    // Sampling is off by default, so the values of sizeFactor and numberPrecondition stand ready
    // but do not enable it.
    declareType(this, 'Datatransform_dataSampling', {
      properties: {
        enable: { type: 'boolean', defaultValue: false },
        sizeFactor: { type: 'int', defaultValue: 1 },
        numberPrecondition: { type: 'int', defaultValue: 3000 },
      },
      parts: {
        grid: {},
      },
    });
  }

  constructor(...args: Arguments<Datatransform_dataSampling>) {
    super(...args);
  }
}
export default Datatransform_dataSampling;
