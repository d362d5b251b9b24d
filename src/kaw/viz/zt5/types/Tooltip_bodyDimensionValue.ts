/*
 * Declares the text colour of dimension values in a tooltip, by default a mid grey, which sets
 * them off from the black of measure values.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Tooltip_bodyDimensionValue extends BaseStructuredType {
  static {
    declareType(this, 'Tooltip_bodyDimensionValue', {
      properties: {
        color: { type: 'string', defaultValue: '#666666' },
      },
    });
  }

  constructor(...args: Arguments<Tooltip_bodyDimensionValue>) {
    super(...args);
  }
}
export default Tooltip_bodyDimensionValue;
