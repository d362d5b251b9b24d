/*
 * Declares the settings of the plot background, with the border as a part that has a type of its
 * own.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

/** What lies behind the plot. */
export class Background extends BaseStructuredType {
  static {
    // The background is visible by default but its color is 'transparent'; that property is
    // deprecated, while drawingEffect and direction are current.
    declareType(this, 'Background', {
      properties: {
        visible: { type: 'boolean', defaultValue: true },
        drawingEffect: { type: 'enum', defaultValue: 'normal' },
        direction: { type: 'enum', defaultValue: 'vertical' },
        color: { type: 'string', defaultValue: 'transparent', deprecated: true },
      },
      parts: {
        border: {},
      },
    });
  }

  constructor(...args: Arguments<Background>) {
    super(...args);
  }
}
export default Background;
