import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Item } from './Item.ts';

/** An entry with an icon and a second text. */
export class ListItem extends Item {
  static {
    declareClass(this, 'kaw.ui.core.ListItem', {
      metadata: {
        library: 'kaw.ui.core',
        properties: {
          /** URI of an icon, or URL of an image. */
          icon: { type: 'string', group: 'Appearance', defaultValue: null },
          additionalText: { type: 'string', group: 'Data', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<ListItem>) {
    super(...args);
  }
}
export default ListItem;
