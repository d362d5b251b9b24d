/*
 * Adds an icon, a visibility and a "press" event to the general item, without behaviour of its
 * own: the segmented button fires the event, and its renderer writes the element.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Item } from '../ui/core/Item.ts';
import './library.ts';

/** One of the choices of a segmented button. */
export class SegmentedButtonItem extends Item {
  static {
    declareClass(this, 'kaw.m.SegmentedButtonItem', {
      metadata: {
        library: 'kaw.m',
        properties: {
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          visible: { type: 'boolean', defaultValue: true },
        },
        events: { press: {} },
      },
    });
  }

  constructor(...args: Arguments<SegmentedButtonItem>) {
    super(...args);
  }
}

export default SegmentedButtonItem;
