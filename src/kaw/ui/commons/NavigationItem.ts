/*
 * An item that adds a visible property, true by default, by which the bar's renderer leaves items
 * out. The text and the enabled state that the bar reads are inherited.
 */
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Item } from '../core/Item.ts';
import './library.ts';

/** A place to which a navigation bar leads. */
export class NavigationItem extends Item {
  static {
    declareClass(this, 'kaw.ui.commons.NavigationItem', {
      metadata: {
        library: 'kaw.ui.commons',
        properties: { visible: { type: 'boolean', defaultValue: true } },
      },
    });
  }

  constructor(...args: Arguments<NavigationItem>) {
    super(...args);
  }
}
export default NavigationItem;
