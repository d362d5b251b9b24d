/*
 * Declares the colours of the tooltip's close button; the defaults equal those of
 * Tooltip_background but are written out here, so changing one leaves the other as it is.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Tooltip_closeButton extends BaseStructuredType {
  static {
    declareType(this, 'Tooltip_closeButton', {
      properties: {
        backgroundColor: { type: 'string', defaultValue: '#ffffff' },
        borderColor: { type: 'string', defaultValue: '#cccccc' },
      },
    });
  }

  constructor(...args: Arguments<Tooltip_closeButton>) {
    super(...args);
  }
}
export default Tooltip_closeButton;
