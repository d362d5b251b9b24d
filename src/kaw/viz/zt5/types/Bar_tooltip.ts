/*
 * Declares the tooltip of bar charts from the shared tooltip members, so a property added there
 * reaches the other chart types with tooltips declared this way.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Bar_tooltip extends BaseStructuredType {
  static {
    declareType(this, 'Bar_tooltip', sharedMembers.tooltip);
  }

  constructor(...args: Arguments<Bar_tooltip>) {
    super(...args);
  }
}
export default Bar_tooltip;
