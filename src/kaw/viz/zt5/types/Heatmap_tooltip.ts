/*
 * Declares the heatmap's tooltip settings from the shared tooltip description, so a change for
 * heatmaps alone needs a description of its own here.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Heatmap_tooltip extends BaseStructuredType {
  static {
    declareType(this, 'Heatmap_tooltip', sharedMembers.tooltip);
  }

  constructor(...args: Arguments<Heatmap_tooltip>) {
    super(...args);
  }
}
export default Heatmap_tooltip;
