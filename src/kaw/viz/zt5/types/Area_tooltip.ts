/*
 * Declares the tooltip settings of area charts from the shared tooltip members, which the bar,
 * bullet and combination charts use as well.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Area_tooltip extends BaseStructuredType {
  static {
    declareType(this, 'Area_tooltip', sharedMembers.tooltip);
  }

  constructor(...args: Arguments<Area_tooltip>) {
    super(...args);
  }
}
export default Area_tooltip;
