/*
 * Declares the settings of the plot's container: a single deprecated angle, a float that is 0 by
 * default, and no parts of its own.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

/** What holds the plot with its axes. */
export class XYContainer extends BaseStructuredType {
  static {
    declareType(this, 'XYContainer', {
      properties: {
        yAngle: { type: 'float', defaultValue: 0, deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<XYContainer>) {
    super(...args);
  }
}
export default XYContainer;
