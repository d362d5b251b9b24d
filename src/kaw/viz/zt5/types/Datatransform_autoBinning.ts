/*
 * Declares the automatic binning of data, with a switch and a number of bins.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Datatransform_autoBinning extends BaseStructuredType {
  static {
    // The default binNumber of 10 does not turn binning on: enable is false until it is set.
    declareType(this, 'Datatransform_autoBinning', {
      properties: {
        enable: { type: 'boolean', defaultValue: false },
        binNumber: { type: 'int', defaultValue: 10 },
      },
    });
  }

  constructor(...args: Arguments<Datatransform_autoBinning>) {
    super(...args);
  }
}
export default Datatransform_autoBinning;
