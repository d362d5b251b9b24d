/*
 * Declares the indicator part of an axis, whose single property enable is off by default and
 * deprecated, like the part itself in Axis.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Axis_indicator extends BaseStructuredType {
  static {
    declareType(this, 'Axis_indicator', {
      properties: {
        enable: { type: 'boolean', defaultValue: false, deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Axis_indicator>) {
    super(...args);
  }
}
export default Axis_indicator;
