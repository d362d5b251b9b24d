/*
 * Declares the heatmap's border settings from the shared visibility description, which
 * Treemap_border and the hoverline types of Line and Scatter use too.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Heatmap_border extends BaseStructuredType {
  static {
    declareType(this, 'Heatmap_border', sharedMembers.visibility);
  }

  constructor(...args: Arguments<Heatmap_border>) {
    super(...args);
  }
}
export default Heatmap_border;
