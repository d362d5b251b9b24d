/*
 * Declares the treemap's animation settings from the shared animation description, so the treemap
 * has no animation defaults of its own to change here.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Treemap_animation extends BaseStructuredType {
  static {
    declareType(this, 'Treemap_animation', sharedMembers.animation);
  }

  constructor(...args: Arguments<Treemap_animation>) {
    super(...args);
  }
}
export default Treemap_animation;
