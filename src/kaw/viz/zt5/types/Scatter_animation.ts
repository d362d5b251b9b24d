/*
 * Declares the scatter chart's animation settings from the shared animation description, which the
 * other chart types' animations use without additions as well.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Scatter_animation extends BaseStructuredType {
  static {
    declareType(this, 'Scatter_animation', sharedMembers.animation);
  }

  constructor(...args: Arguments<Scatter_animation>) {
    super(...args);
  }
}
export default Scatter_animation;
