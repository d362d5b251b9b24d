/*
 * Holds an integer level and its spoken name as plain data; the indicator sorts these levels and
 * compares its value with them to word the text for screen readers, and nothing here takes part in
 * the drawing.
 */
import '../library.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Element } from '../../../../ui/core/Element.ts';

/** A level that a value can reach. */
export class DiscreteThreshold extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.statusindicator.DiscreteThreshold', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          value: { type: 'int', defaultValue: 0 },
          /** What screen readers call it. */
          ariaLabel: { type: 'string', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<DiscreteThreshold>) {
    super(...args);
  }
}
export default DiscreteThreshold;
