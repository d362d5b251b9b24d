/*
 * Holds menu items under one selection mode and writes no markup itself; MenuRenderer puts a
 * wrapper around its visible items.
 */
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Element } from '../core/Element.ts';
import './library.ts';

/** Items of a popup menu that belong together, and perhaps carry marks. */
export class MenuItemGroup extends Element {
  static {
    // With the default mode "None", choosing an item leaves its selected property alone; another
    // mode makes MenuItem toggle it.
    declareClass(this, 'kaw.ui.unified.MenuItemGroup', {
      metadata: {
        library: 'kaw.ui.unified',
        interfaces: ['kaw.ui.unified.IMenuItem'],
        properties: {
          itemSelectionMode: { type: 'kaw.ui.core.ItemSelectionMode', defaultValue: 'None' },
        },
        defaultAggregation: 'items',
        aggregations: {
          items: { type: 'kaw.ui.unified.MenuItemBase', multiple: true, singularName: 'item' },
        },
      },
    });
  }

  constructor(...args: Arguments<MenuItemGroup>) {
    super(...args);
  }
}

export default MenuItemGroup;
