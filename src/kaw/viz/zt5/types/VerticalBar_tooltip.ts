/*
 * Declares the columns' tooltip settings from the shared tooltip description, whereas Pie_tooltip
 * writes out its own and so doesn't follow changes to it.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class VerticalBar_tooltip extends BaseStructuredType {
  static {
    declareType(this, 'VerticalBar_tooltip', sharedMembers.tooltip);
  }

  constructor(...args: Arguments<VerticalBar_tooltip>) {
    super(...args);
  }
}
export default VerticalBar_tooltip;
