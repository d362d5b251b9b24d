/*
 * Declares a width and a height for the layout of an axis, both 0 by default and both deprecated,
 * as is the part in Axis.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Axis_layoutInfo extends BaseStructuredType {
  static {
    declareType(this, 'Axis_layoutInfo', {
      properties: {
        width: { type: 'float', defaultValue: 0, deprecated: true },
        height: { type: 'float', defaultValue: 0, deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Axis_layoutInfo>) {
    super(...args);
  }
}
export default Axis_layoutInfo;
