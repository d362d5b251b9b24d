import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Item } from '../core/Item.ts';
import './library.ts';

/** A choice of rows that the user of a row repeater has. */
export class RowRepeaterFilter extends Item {
  static {
    declareClass(this, 'kaw.ui.commons.RowRepeaterFilter', {
      metadata: {
        library: 'kaw.ui.commons',
        properties: {
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          /** A list of filters for the binding of the rows. */
          filters: { type: 'object', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<RowRepeaterFilter>) {
    super(...args);
  }
}
export default RowRepeaterFilter;
