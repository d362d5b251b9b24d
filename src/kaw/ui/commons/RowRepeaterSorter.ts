import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Item } from '../core/Item.ts';
import './library.ts';

/** An order of rows that the user of a row repeater can choose. */
export class RowRepeaterSorter extends Item {
  static {
    declareClass(this, 'kaw.ui.commons.RowRepeaterSorter', {
      metadata: {
        library: 'kaw.ui.commons',
        properties: {
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          /** A sorter for the binding of the rows. */
          sorter: { type: 'object', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<RowRepeaterSorter>) {
    super(...args);
  }
}
export default RowRepeaterSorter;
