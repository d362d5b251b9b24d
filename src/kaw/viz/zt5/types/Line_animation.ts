/*
 * Declares the line chart's animation settings from the shared animation description; the
 * constructor adds nothing and hands its arguments on to the base class.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Line_animation extends BaseStructuredType {
  static {
    declareType(this, 'Line_animation', sharedMembers.animation);
  }

  constructor(...args: Arguments<Line_animation>) {
    super(...args);
  }
}
export default Line_animation;
