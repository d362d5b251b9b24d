/*
 * Declares the treemap's tooltip settings from the shared tooltip description, which the heatmap's
 * tooltip type passes too, so both have the same defaults.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Treemap_tooltip extends BaseStructuredType {
  static {
    declareType(this, 'Treemap_tooltip', sharedMembers.tooltip);
  }

  constructor(...args: Arguments<Treemap_tooltip>) {
    super(...args);
  }
}
export default Treemap_tooltip;
