/*
 * Declares the text colour of measure values in a tooltip, black by default, where dimension
 * values start as the lighter grey of '#666666'.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Tooltip_bodyMeasureValue extends BaseStructuredType {
  static {
    declareType(this, 'Tooltip_bodyMeasureValue', {
      properties: {
        color: { type: 'string', defaultValue: '#000000' },
      },
    });
  }

  constructor(...args: Arguments<Tooltip_bodyMeasureValue>) {
    super(...args);
  }
}
export default Tooltip_bodyMeasureValue;
