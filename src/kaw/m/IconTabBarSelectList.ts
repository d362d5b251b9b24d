/*
 * Shows rows that stand for tabs and turns a tap or key press on one into a `selectionChange`
 * event, leaving it to the listener to change the selection. Before a rendering it works out the
 * common look of the visible rows, which the renderer reads; afterwards it sets up the keyboard
 * navigation and the badges of the rows. The header is reached through `_oTabFilter`, and
 * selecting, dragging and reordering all depend on it: without one they do nothing.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import Parameters from '../ui/core/theming/Parameters.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import IconTabBarSelectListRenderer from './IconTabBarSelectListRenderer.ts';
import type { IconTabFilter } from './IconTabFilter.ts';
import type { IconTabHeader } from './IconTabHeader.ts';
import { TabNavigation } from './iconTabs/TabNavigation.ts';
import type { DropEvent } from './iconTabs/TabReordering.ts';
import tabTree, { type TabItem } from './iconTabs/tabTree.ts';
import pressKeys from './shared/pressKeys.ts';
import './library.ts';

const PADDING = '_kaw_m_IconTabBar_SelectListItem_PaddingLeft';

/** The rows in the popover of a tab or an overflow button: copies of the tabs that it offers. */
export class IconTabBarSelectList extends Control {
  static {
    declareClass(this, 'kaw.m.IconTabBarSelectList', {
      metadata: {
        library: 'kaw.m',
        aggregations: { items: { type: 'kaw.m.IconTab', multiple: true, singularName: 'item' } },
        events: { selectionChange: { parameters: { selectedItem: 'kaw.m.IconTabFilter' } } },
      },
      renderer: IconTabBarSelectListRenderer,
    });
  }

  /** The tab or overflow button whose list this is. */
  declare _oTabFilter: IconTabFilter | undefined;
  /**
   * One of the rows in this list, not the tab it copies: `_selectItem` compares it with the row
   * that was hit.
   */
  declare _selectedItem: IconTabFilter | undefined;
  /**
   * Set in `onBeforeRendering`, so it is undefined until the first rendering begins.
   */
  declare _look: { isIconOnly: boolean; isTextOnly: boolean };
  declare _navigation: TabNavigation;
  declare _bPressedSpace: boolean;
  declare _bPressedEscapeOrShift: boolean;

  constructor(...args: Arguments<IconTabBarSelectList>) {
    super(...args);
  }

  override init(): void {
    this._navigation = new TabNavigation(this);
  }

  override exit(): void {
    this._navigation.destroy();
  }

  getSelectedItem(): IconTabFilter | undefined {
    return this._selectedItem;
  }

  /** Shows with the next rendering. */
  setSelectedItem(row: IconTabFilter | undefined): this {
    this._selectedItem = row;
    return this;
  }

  getVisibleItems(): TabItem[] {
    return tabTree.itemsOf(this).filter((row) => row.getVisible());
  }

  getVisibleTabFilters(): IconTabFilter[] {
    return this.getVisibleItems().filter(tabTree.isFilter);
  }

  _getIconTabHeader(): IconTabHeader | undefined {
    return this._oTabFilter?._getIconTabHeader();
  }

  /** In rem: the indentation of a level, and what it grows by where rows have colours. */
  _getParams(): { fNestedItemPaddingLeft: number; fAdditionalPadding: number } {
    // `parseFloat` drops the unit, so '0.5rem' becomes 0.5. Where the theme has no value to give,
    // the fallback serves, and the callback asks for another rendering.
    const read = (name: string, fallback: string) =>
      Number.parseFloat(Parameters.get({ name, callback: () => this.invalidate() }) ?? fallback);
    return {
      fNestedItemPaddingLeft: read(PADDING, '0.5rem'),
      fAdditionalPadding: read(`${PADDING}Additional`, '0'),
    };
  }

  override onBeforeRendering(): void {
    const rows = this.getVisibleTabFilters();
    // Only visible tabs are looked at, so other items do not count. One row with a text or a count
    // is enough to make `isIconOnly` false. Without any tab both flags are true, because `every`
    // holds for an empty array.
    this._look = {
      isIconOnly: rows.every((row) => row.getIcon() && !row.getText() && !row.getCount()),
      isTextOnly: rows.every((row) => !row.getIcon()),
    };
    this._getIconTabHeader()?._reordering.configure(this);
  }

  override onAfterRendering(): void {
    this._initItemNavigation();
    for (const row of this.getVisibleTabFilters()) {
      row._onAfterParentRendering();
    }
  }

  _initItemNavigation(): void {
    const canReorder = !!this._getIconTabHeader()?.getEnableTabReordering();
    // Needs the elements of the rows, hence the call after rendering. Hidden rows and items that
    // are not tabs are left out of the navigation.
    this._navigation.update(this.getVisibleTabFilters(), this._selectedItem, canReorder);
  }

  override ontap(event: ControlEvent): void {
    this._selectItem(event);
  }

  override onkeydown(event: ControlEvent): void {
    // Both down and up are passed to `pressKeys`, which decides at which of the two a key counts
    // as pressed.
    if (pressKeys.pressesOnDown(this, event)) {
      this._selectItem(event);
    }
  }

  override onkeyup(event: ControlEvent): void {
    if (pressKeys.pressesOnUp(this, event)) {
      this._selectItem(event);
    }
  }

  override onfocusout(): void {
    pressKeys.reset(this);
  }

  override ondragrearranging(event: ControlEvent): void {
    this._getIconTabHeader()?._reordering.moveInList(event, this);
  }

  _handleDragAndDrop(event: DropEvent): void {
    this._getIconTabHeader()?._reordering.dropInList(event);
  }

  _selectItem(event: ControlEvent): void {
    const row = event.srcControl;
    // An event on something that cannot be selected passes on untouched. A hit on the row that is
    // already selected is still consumed, but fires nothing, so listeners hear of changes only.
    if (tabTree.isFilter(row) && this._getIconTabHeader()?._isSelectable(row)) {
      event.preventDefault();
      if (row !== this._selectedItem) {
        this.fireSelectionChange({ selectedItem: row });
      }
    }
  }
}

export default IconTabBarSelectList;
