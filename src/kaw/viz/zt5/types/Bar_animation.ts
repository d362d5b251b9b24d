/*
 * Declares the animation of bar charts from the shared animation members; the static block runs as
 * the class is defined, before an instance can be made.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Bar_animation extends BaseStructuredType {
  static {
    declareType(this, 'Bar_animation', sharedMembers.animation);
  }

  constructor(...args: Arguments<Bar_animation>) {
    super(...args);
  }
}
export default Bar_animation;
