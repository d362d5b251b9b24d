/*
 * Declares the colour of the tooltip's footer label, black by default, the same value that
 * Tooltip_bodyMeasureValue starts with but set apart from it.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Tooltip_footerLabel extends BaseStructuredType {
  static {
    declareType(this, 'Tooltip_footerLabel', {
      properties: {
        color: { type: 'string', defaultValue: '#000000' },
      },
    });
  }

  constructor(...args: Arguments<Tooltip_footerLabel>) {
    super(...args);
  }
}
export default Tooltip_footerLabel;
