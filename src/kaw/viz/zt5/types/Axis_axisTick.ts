/*
 * Declares the tick marks of an axis with the shared visibility members and adds nothing, so ticks
 * have no setting of their own here.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Axis_axisTick extends BaseStructuredType {
  static {
    declareType(this, 'Axis_axisTick', sharedMembers.visibility);
  }

  constructor(...args: Arguments<Axis_axisTick>) {
    super(...args);
  }
}
export default Axis_axisTick;
