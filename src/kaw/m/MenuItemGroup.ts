import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Element } from '../ui/core/Element.ts';
import './library.ts';

/** Items of a menu that belong together, and perhaps carry marks. */
export class MenuItemGroup extends Element {
  static {
    declareClass(this, 'kaw.m.MenuItemGroup', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.m.IMenuItem'],
        properties: {
          itemSelectionMode: { type: 'kaw.ui.core.ItemSelectionMode', defaultValue: 'None' },
        },
        defaultAggregation: 'items',
        aggregations: {
          items: { type: 'kaw.m.MenuItem', multiple: true, singularName: 'item', bindable: true },
        },
      },
    });
  }

  constructor(...args: Arguments<MenuItemGroup>) {
    super(...args);
  }
}

export default MenuItemGroup;
