/*
 * Declares what applies to the bars alone in a combination chart: one deprecated property for
 * round corners, off by default as in Bar.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Combination_bar extends BaseStructuredType {
  static {
    declareType(this, 'Combination_bar', {
      properties: {
        isRoundCorner: { type: 'boolean', defaultValue: false, deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Combination_bar>) {
    super(...args);
  }
}
export default Combination_bar;
