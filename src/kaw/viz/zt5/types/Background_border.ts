/*
 * Declares the border of the plot background as four sides, each a part, so that they can be set
 * one by one.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Background_border extends BaseStructuredType {
  static {
    // The deprecated stroke and strokeWidth belong to the border as a whole, not to a single side.
    declareType(this, 'Background_border', {
      properties: {
        stroke: { type: 'string', defaultValue: '#d8d8d8', deprecated: true },
        strokeWidth: { type: 'int', defaultValue: 1, deprecated: true },
      },
      parts: {
        left: {},
        right: {},
        top: {},
        bottom: {},
      },
    });
  }

  constructor(...args: Arguments<Background_border>) {
    super(...args);
  }
}
export default Background_border;
