/*
 * Declares the title of an axis, with its text and whether it is shown.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Axis_title extends BaseStructuredType {
  static {
    // Unlike labels and grid lines, the title is hidden by default, so setting text alone leaves
    // visible at false.
    declareType(this, 'Axis_title', {
      properties: {
        visible: { type: 'boolean', defaultValue: false },
        text: { type: 'string', defaultValue: null },
        applyAxislineColor: { type: 'boolean', defaultValue: false, deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Axis_title>) {
    super(...args);
  }
}
export default Axis_title;
