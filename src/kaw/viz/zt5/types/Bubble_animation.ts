/*
 * Declares the animation of bubble charts from the shared animation members, passed on as they are
 * and not copied into an object of its own.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Bubble_animation extends BaseStructuredType {
  static {
    declareType(this, 'Bubble_animation', sharedMembers.animation);
  }

  constructor(...args: Arguments<Bubble_animation>) {
    super(...args);
  }
}
export default Bubble_animation;
