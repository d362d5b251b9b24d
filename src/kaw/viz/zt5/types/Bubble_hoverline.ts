/*
 * Declares the hover line of bubble charts with the shared visibility members, just as the hover
 * line of area charts is declared.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Bubble_hoverline extends BaseStructuredType {
  static {
    declareType(this, 'Bubble_hoverline', sharedMembers.visibility);
  }

  constructor(...args: Arguments<Bubble_hoverline>) {
    super(...args);
  }
}
export default Bubble_hoverline;
