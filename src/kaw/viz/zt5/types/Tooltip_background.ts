/*
 * Declares the tooltip's two box colours, by default a white background with a light grey border,
 * the same pair of values that Tooltip_closeButton starts with.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Tooltip_background extends BaseStructuredType {
  static {
    declareType(this, 'Tooltip_background', {
      properties: {
        color: { type: 'string', defaultValue: '#ffffff' },
        borderColor: { type: 'string', defaultValue: '#cccccc' },
      },
    });
  }

  constructor(...args: Arguments<Tooltip_background>) {
    super(...args);
  }
}
export default Tooltip_background;
