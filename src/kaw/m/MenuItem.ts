import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Item } from '../ui/core/Item.ts';
import itemGroups from '../ui/unified/menu/itemGroups.ts';
import './library.ts';

/** Describes an entry of a menu. The menu shows it by a control that suits the device. */
export class MenuItem extends Item {
  static {
    declareClass(this, 'kaw.m.MenuItem', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.m.IMenuItem'],
        properties: {
          icon: { type: 'string', defaultValue: '' },
          visible: { type: 'boolean', defaultValue: true },
          /** Shows only in a group that has a selection mode. */
          selected: { type: 'boolean', defaultValue: false },
          startsSection: { type: 'boolean', defaultValue: false },
          shortcutText: { type: 'string', defaultValue: '' },
        },
        defaultAggregation: 'items',
        aggregations: {
          items: { type: 'kaw.m.IMenuItem', multiple: true, singularName: 'item', bindable: true },
          endContent: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'endContent' },
        },
        events: {
          /** Also for an item that has sub-items. */
          press: {},
        },
      },
    });
  }

  constructor(...args: Arguments<MenuItem>) {
    super(...args);
  }

  setSelected(selected: boolean | null | undefined): this {
    if (selected) {
      itemGroups.makeRoomFor(this);
    }
    return this.setProperty('selected', selected);
  }
}

export default MenuItem;
