/*
 * Declares the line chart's tooltip settings from the shared tooltip description, as the heatmap,
 * treemap and both bar types do for theirs.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Line_tooltip extends BaseStructuredType {
  static {
    declareType(this, 'Line_tooltip', sharedMembers.tooltip);
  }

  constructor(...args: Arguments<Line_tooltip>) {
    super(...args);
  }
}
export default Line_tooltip;
