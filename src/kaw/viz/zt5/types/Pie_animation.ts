/*
 * Declares the pie's animation settings from the shared animation description, so an edit to that
 * object changes the other chart types' animations too.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Pie_animation extends BaseStructuredType {
  static {
    declareType(this, 'Pie_animation', sharedMembers.animation);
  }

  constructor(...args: Arguments<Pie_animation>) {
    super(...args);
  }
}
export default Pie_animation;
