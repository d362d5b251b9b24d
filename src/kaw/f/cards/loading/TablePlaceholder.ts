/** Stands in for the header and the rows of a table. */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { PlaceholderBase } from './PlaceholderBase.ts';
import TablePlaceholderRenderer from './TablePlaceholderRenderer.ts';

/**
 * Of the items only the count matters: minItems gives the rows below the header, so its default of
 * 0 still shows one row. Cells appear from two columns up.
 */
export class TablePlaceholder extends PlaceholderBase {
  static {
    // The renderer reads these properties through getMinItems, getItemHeight and getColumns, so
    // their names have to change together.
    declareClass(this, 'kaw.f.cards.loading.TablePlaceholder', {
      metadata: {
        library: 'kaw.f',
        properties: {
          minItems: { type: 'int', defaultValue: 0 },
          itemHeight: { type: 'kaw.ui.core.CSSSize' },
          columns: { type: 'int', defaultValue: 0 },
        },
      },
      renderer: TablePlaceholderRenderer,
    });
  }

  constructor(...args: Arguments<TablePlaceholder>) {
    super(...args);
  }
}

export default TablePlaceholder;
