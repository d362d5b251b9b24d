/*
 * Declares the bottom side of the background border with the shared visibility members, the same
 * object that the left side uses, so both change together.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Background_border_bottom extends BaseStructuredType {
  static {
    declareType(this, 'Background_border_bottom', sharedMembers.visibility);
  }

  constructor(...args: Arguments<Background_border_bottom>) {
    super(...args);
  }
}
export default Background_border_bottom;
