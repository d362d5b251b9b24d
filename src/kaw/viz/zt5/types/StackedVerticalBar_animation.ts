/*
 * Declares the stacked columns' animation settings from the shared animation description, the same
 * object that VerticalBar_animation passes, so the two can't drift apart.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class StackedVerticalBar_animation extends BaseStructuredType {
  static {
    declareType(this, 'StackedVerticalBar_animation', sharedMembers.animation);
  }

  constructor(...args: Arguments<StackedVerticalBar_animation>) {
    super(...args);
  }
}
export default StackedVerticalBar_animation;
