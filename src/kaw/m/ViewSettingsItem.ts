import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Item } from '../ui/core/Item.ts';

/** A value that a view settings dialog offers, and the base of its pages. */
export class ViewSettingsItem extends Item {
  static {
    declareClass(this, 'kaw.m.ViewSettingsItem', {
      metadata: {
        library: 'kaw.m',
        properties: {
          selected: { type: 'boolean', group: 'Behavior', defaultValue: false },
          wrapping: { type: 'boolean', group: 'Behavior', defaultValue: false },
        },
        events: {
          /** After any property has got another value. */
          itemPropertyChanged: {
            parameters: {
              changedItem: 'kaw.m.ViewSettingsItem',
              propertyKey: 'string',
              propertyValue: 'any',
            },
          },
        },
      },
    });
  }

  constructor(...args: Arguments<ViewSettingsItem>) {
    super(...args);
  }

  /** The row that shows the item has the mark already. */
  setSelected(selected: boolean | null | undefined): this {
    return this.setProperty('selected', selected, true);
  }

  override setProperty(name: string, value: unknown, suppressInvalidate?: boolean): this {
    const before = this.getProperty(name);
    super.setProperty(name, value, suppressInvalidate);
    const propertyValue = this.getProperty(name);
    if (propertyValue !== before) {
      this.fireItemPropertyChanged({ changedItem: this, propertyKey: name, propertyValue });
    }
    return this;
  }
}

export default ViewSettingsItem;
