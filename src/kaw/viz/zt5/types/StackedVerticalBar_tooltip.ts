/*
 * Declares the stacked columns' tooltip settings from the shared tooltip description; this type is
 * separate from VerticalBar_tooltip, but both pass the same object.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class StackedVerticalBar_tooltip extends BaseStructuredType {
  static {
    declareType(this, 'StackedVerticalBar_tooltip', sharedMembers.tooltip);
  }

  constructor(...args: Arguments<StackedVerticalBar_tooltip>) {
    super(...args);
  }
}
export default StackedVerticalBar_tooltip;
