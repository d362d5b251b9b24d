import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Item } from '../ui/core/Item.ts';

/** A value that a view settings dialog offers, and the base of its pages. */
export class ViewSettingsItem extends Item {
  static {
    declareClass(this, 'kaw.m.ViewSettingsItem', {
      metadata: {
        library: 'kaw.m',
        properties: { selected: { type: 'boolean', defaultValue: false } },
      },
    });
  }

  constructor(...args: Arguments<ViewSettingsItem>) {
    super(...args);
  }
}

export default ViewSettingsItem;
