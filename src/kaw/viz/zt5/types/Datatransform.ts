/*
 * Declares the data reduction settings as two parts, binning and sampling, with no properties of
 * its own; both parts are off by default.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

/** How many data points are drawn of dense data. */
export class Datatransform extends BaseStructuredType {
  static {
    declareType(this, 'Datatransform', {
      parts: {
        autoBinning: {},
        dataSampling: {},
      },
    });
  }

  constructor(...args: Arguments<Datatransform>) {
    super(...args);
  }
}
export default Datatransform;
