/*
 * Gives the animation part of area charts the shared animation members, the same object that the
 * bar, bubble and combination charts declare.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Area_animation extends BaseStructuredType {
  static {
    declareType(this, 'Area_animation', sharedMembers.animation);
  }

  constructor(...args: Arguments<Area_animation>) {
    super(...args);
  }
}
export default Area_animation;
