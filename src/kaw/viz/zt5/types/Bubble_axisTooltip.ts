/*
 * Declares the axis tooltip of bubble charts from the shared axisTooltip members, which are a
 * separate set from the tooltip members of bars and areas.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Bubble_axisTooltip extends BaseStructuredType {
  static {
    declareType(this, 'Bubble_axisTooltip', sharedMembers.axisTooltip);
  }

  constructor(...args: Arguments<Bubble_axisTooltip>) {
    super(...args);
  }
}
export default Bubble_axisTooltip;
