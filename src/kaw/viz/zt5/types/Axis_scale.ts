/*
 * Declares the value range of an axis.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Axis_scale extends BaseStructuredType {
  static {
    // By default fixedRange is off and both ends are 0, a range without extent; whoever turns it
    // on has to set at least one end to get a real range.
    declareType(this, 'Axis_scale', {
      properties: {
        fixedRange: { type: 'boolean', defaultValue: false },
        minValue: { type: 'float', defaultValue: 0 },
        maxValue: { type: 'float', defaultValue: 0 },
        fixedTicks: { type: 'object[]', deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Axis_scale>) {
    super(...args);
  }
}
export default Axis_scale;
