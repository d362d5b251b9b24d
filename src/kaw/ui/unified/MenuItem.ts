/*
 * Supplies a popup menu's entry with its data and its reactions, while renderItem writes the
 * markup and itemGroups decides what belongs together. The menu's renderer calls render and asks
 * _hasIcon. Being chosen runs through _onChosen into setSelected, so a mark set by the user and
 * one set by code take the same path. The group's selection mode is looked up at each choice and
 * not stored here.
 */
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import type { ItemSelectionMode } from '../core/library.ts';
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import Focusable from '../dom/Focusable.ts';
import type { ControlEvent } from '../events/ControlEvent.ts';
import Keys from '../events/KeyCodeTable.ts';
import type { Menu } from './Menu.ts';
import { type ItemInfo, MenuItemBase } from './MenuItemBase.ts';
import itemGroups from './menu/itemGroups.ts';
import menuGeometry from './menu/menuGeometry.ts';
import renderItem from './menu/renderItem.ts';

/** An entry of a popup menu with a text, and perhaps an icon, a shortcut, a mark or controls at its end. */
export class MenuItem extends MenuItemBase {
  static {
    declareClass(this, 'kaw.ui.unified.MenuItem', {
      metadata: {
        library: 'kaw.ui.unified',
        properties: {
          text: { type: 'string', defaultValue: '' },
          /** An icon URI or the URL of an image. */
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          shortcutText: { type: 'string', defaultValue: '' },
          /** Shows only in a group that has a selection mode. */
          selected: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          endContent: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'endContent' },
        },
      },
    });
  }

  constructor(...args: Arguments<MenuItem>) {
    super(...args);
  }

  /**
   * Only a truthy value makes room in the group, and it does so before the item's own mark is set.
   * Clearing a mark skips that step.
   */
  setSelected(selected: boolean | null | undefined): this {
    if (selected) {
      itemGroups.makeRoomFor(this);
    }
    return this.setProperty('selected', selected);
  }

  override render(rm: RendererInterface, _item: MenuItemBase, menu: Menu, info: ItemInfo): void {
    renderItem(rm, this, menu, info);
  }

  override hover(isHovered: boolean): void {
    this.getDomRef()?.classList.toggle('kawUiMnuItmHov', isHovered);
  }

  override focus(): void {
    const element = this.getDomRef();
    // An element already in view is focused without scrolling; otherwise the browser may scroll to
    // it. Before rendering there is no element, and nothing happens.
    element?.focus({ preventScroll: menuGeometry.isInViewport(element) });
  }

  /** The sideways arrows lead through the controls at the end. */
  override onkeydown(event: ControlEvent): void {
    const isSideways = event.which === Keys.ARROW_LEFT || event.which === Keys.ARROW_RIGHT;
    const stops = (isSideways ? this.getEndContent() : [])
      .map((control) => control.getFocusDomRef())
      .filter(Focusable.isFocusable);
    // Without a focusable control the event passes on untouched, so others can still use the
    // arrow.
    if (stops.length > 0) {
      const current = stops.findIndex((stop) => stop?.contains(event.target));
      // While the item itself has the focus, current is -1: right gives 0, the first control, and
      // left gives -1, which at() reads as the last. With three controls, right from index 2 gives
      // 3 % 3 = 0, so both directions wrap.
      const next = event.which === Keys.ARROW_RIGHT ? current + 1 : Math.max(current, 0) - 1;
      stops.at(next % stops.length)?.focus();
      event.preventDefault();
      event.stopPropagation();
    }
  }

  _getItemSelectionMode(): ItemSelectionMode {
    return itemGroups.modeOf(this);
  }

  override _hasIcon(): boolean {
    return !!this.getIcon();
  }

  /**
   * Toggles, so choosing a marked item again clears its mark. In mode "None" the property stays as
   * it is.
   */
  override _onChosen(): void {
    if (this._getItemSelectionMode() !== 'None') {
      this.setSelected(!this.getSelected());
    }
  }
}

export default MenuItem;
