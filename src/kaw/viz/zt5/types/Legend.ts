/*
 * Declares a type without properties of its own: it names one part, layout, and the position is a
 * setting of Legend_layout.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

/** Where the legends stand. */
export class Legend extends BaseStructuredType {
  static {
    declareType(this, 'Legend', {
      parts: {
        layout: {},
      },
    });
  }

  constructor(...args: Arguments<Legend>) {
    super(...args);
  }
}
export default Legend;
