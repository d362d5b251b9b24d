/*
 * Declares the animation of combination charts from the shared animation members, so that its
 * settings match those of bar, area and bubble charts.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Combination_animation extends BaseStructuredType {
  static {
    declareType(this, 'Combination_animation', sharedMembers.animation);
  }

  constructor(...args: Arguments<Combination_animation>) {
    super(...args);
  }
}
export default Combination_animation;
