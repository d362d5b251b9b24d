/*
 * Declares the heatmap's animation settings from the shared animation description, which the line,
 * pie, scatter, bar and treemap animation types pass as well.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Heatmap_animation extends BaseStructuredType {
  static {
    declareType(this, 'Heatmap_animation', sharedMembers.animation);
  }

  constructor(...args: Arguments<Heatmap_animation>) {
    super(...args);
  }
}
export default Heatmap_animation;
