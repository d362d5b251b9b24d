/*
 * Declares the treemap's border settings from the shared visibility description, the same object
 * that Heatmap_border passes, so both types offer the same settings.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Treemap_border extends BaseStructuredType {
  static {
    declareType(this, 'Treemap_border', sharedMembers.visibility);
  }

  constructor(...args: Arguments<Treemap_border>) {
    super(...args);
  }
}
export default Treemap_border;
