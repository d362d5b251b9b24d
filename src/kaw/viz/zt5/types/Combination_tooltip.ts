/*
 * Declares the tooltip of combination charts from the shared tooltip members, without any
 * addition, as the area, bar and bullet charts do.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Combination_tooltip extends BaseStructuredType {
  static {
    declareType(this, 'Combination_tooltip', sharedMembers.tooltip);
  }

  constructor(...args: Arguments<Combination_tooltip>) {
    super(...args);
  }
}
export default Combination_tooltip;
