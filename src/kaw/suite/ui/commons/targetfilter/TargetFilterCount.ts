/*
 * Holds a count as an element that can be bound, and fires an event when the count has changed.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Element } from '../../../../ui/core/Element.ts';
import '../library.ts';

/** The number of rows that pass a target filter. */
export class TargetFilterCount extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.targetfilter.TargetFilterCount', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: { count: { type: 'string', group: 'Data', defaultValue: '' } },
        events: { countUpdated: {} },
      },
    });
  }

  constructor(...args: Arguments<TargetFilterCount>) {
    super(...args);
  }

  setCount(count: string): this {
    const former = this.getCount();
    this.setProperty('count', count);
    // Compared with what the property holds after setting, not with the argument. Setting '12'
    // twice in a row fires once at most.
    if (this.getCount() !== former) {
      this.fireCountUpdated();
    }
    return this;
  }
}
export default TargetFilterCount;
