/*
 * Declares an element with two string properties, both null until set, and adds no behaviour to
 * its base class.
 */
import './library.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';

/** A fixed value that the item filter of a timeline offers. */
export class TimelineFilterListItem extends Element {
  static {
    // Runs once, when the class is evaluated, so the properties are declared before the first
    // instance exists.
    declareClass(this, 'kaw.suite.ui.commons.TimelineFilterListItem', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          key: { type: 'string', group: 'Data', defaultValue: null },
          text: { type: 'string', group: 'Misc', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<TimelineFilterListItem>) {
    super(...args);
  }
}

export default TimelineFilterListItem;
