/*
 * Declares the columns' animation settings from the shared animation description; settings for
 * bars alone would need a new object, not an edit to that one.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class VerticalBar_animation extends BaseStructuredType {
  static {
    declareType(this, 'VerticalBar_animation', sharedMembers.animation);
  }

  constructor(...args: Arguments<VerticalBar_animation>) {
    super(...args);
  }
}
export default VerticalBar_animation;
