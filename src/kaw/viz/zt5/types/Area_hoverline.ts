/*
 * Declares the hover line of area charts with the shared visibility members, so a change to those
 * reaches axis ticks and border sides too.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Area_hoverline extends BaseStructuredType {
  static {
    declareType(this, 'Area_hoverline', sharedMembers.visibility);
  }

  constructor(...args: Arguments<Area_hoverline>) {
    super(...args);
  }
}
export default Area_hoverline;
