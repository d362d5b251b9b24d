/*
 * Declares the left side of the background border; its members are the shared visibility ones, so
 * a setting for this side alone needs an object of its own.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Background_border_left extends BaseStructuredType {
  static {
    declareType(this, 'Background_border_left', sharedMembers.visibility);
  }

  constructor(...args: Arguments<Background_border_left>) {
    super(...args);
  }
}
export default Background_border_left;
