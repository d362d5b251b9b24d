/*
 * Draws a row on behalf of an entry, which it asks for the current state before each rendering:
 * the type follows enableNav, and the entry brings its toolbar up to date.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { ListItemBase } from './ListItemBase.ts';
import type { SelectionDetailsItem } from './SelectionDetailsItem.ts';
import SelectionDetailsListItemRenderer from './SelectionDetailsListItemRenderer.ts';

/** The row that shows an entry of selection details. The entry makes it. */
export class SelectionDetailsListItem extends ListItemBase {
  static {
    declareClass(this, 'kaw.m.SelectionDetailsListItem', {
      metadata: { library: 'kaw.m' },
      renderer: SelectionDetailsListItemRenderer,
    });
  }

  /**
   * Assigned by the entry right after construction. It has to be there before the first rendering,
   * which reads it unchecked.
   */
  declare _parentElement: SelectionDetailsItem;

  constructor(...args: Arguments<SelectionDetailsListItem>) {
    super(...args);
  }

  override onBeforeRendering(): void {
    const item = this._getParentElement();
    this.setType(item.getEnableNav() ? 'Navigation' : 'Inactive');
    item._updateToolbar();
  }

  _getParentElement(): SelectionDetailsItem {
    return this._parentElement;
  }
}

export default SelectionDetailsListItem;
