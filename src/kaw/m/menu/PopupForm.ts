/** Shows a menu as popup menus, one for each level. */
import type { Element } from '../../ui/core/Element.ts';
import { Menu as PopupMenu } from '../../ui/unified/Menu.ts';
import { MenuItem as PopupItem } from '../../ui/unified/MenuItem.ts';
import { MenuItemGroup as PopupGroup } from '../../ui/unified/MenuItemGroup.ts';
import { MenuItem } from '../MenuItem.ts';
import type { MenuItemGroup } from '../MenuItemGroup.ts';
import type { Opener } from '../Popover.ts';
import { type Level, MenuForm, type Pointer } from './MenuForm.ts';

/**
 * An item with a submenu has two controls, one in each role; the roles keep their ids apart.
 */
const ITEM = 'unifiedmenu';
const LEVEL = 'popup';

const UNFIFIED_MENU_ITEMS_PROPS = [
  'icon',
  'text',
  'selected',
  'shortcutText',
  'startsSection',
  'visible',
  'enabled',
];

export class PopupForm extends MenuForm {
  /**
   * Asked for anew each time. While there is no popup, opening and closing do nothing and isOpen()
   * answers false.
   */
  private get root(): PopupMenu | null {
    return this.menu._getMenu();
  }

  open(opener: Opener, withKeyboard: boolean): void {
    this.root?.open(withKeyboard, opener, 'begin top', 'begin bottom', opener);
  }

  openAt(pointer: Pointer, opener: Opener): void {
    this.root?.openAsContextMenu(pointer, opener);
  }

  close(): void {
    this.root?.close(true);
  }

  isOpen(): boolean {
    return !!this.root?.isOpen();
  }

  /** Custom data and end content are shown by copies. */
  onPropertyChange(source: Element, name: string, value: unknown): void {
    // Copies are kept under the same role as items, so one lookup serves both. A source without a
    // control, or a property that the control doesn't know, is passed over.
    const visual = this.findVisual(source, ITEM);
    visual?.getMetadata().getProperty(name)?.set(visual, value);
  }

  protected showAll(): void {
    this.menu.setAggregation('_menu', this.showLevel(this.menu), true);
  }

  private showLevel(level: Level): PopupMenu {
    const popup = this.visualOf(level, LEVEL, (id) => this.createPopup(id, level));
    const shown = this.entriesOf(level).map((entry) =>
      entry instanceof MenuItem ? this.showItem(entry) : this.showGroup(entry),
    );
    this.arrange(popup, 'items', shown);
    return popup;
  }

  private createPopup(id: string, level: Level): PopupMenu {
    const { menu } = this;
    const popup = new PopupMenu(id);
    // the same objects, so that later changes of the menu's classes count for all its popups
    popup.aCustomStyleClasses = menu.addStyleClass('kawMMenu').aCustomStyleClasses;
    popup.mCustomStyleClassMap = menu.mCustomStyleClassMap;
    // Only the first level speaks for the menu: a submenu that closes must neither ask nor report
    // the whole menu as closed.
    if (level === menu) {
      popup
        .attachBeforeClose((event) => menu._askToClose(event))
        .attachClosed(() => menu.fireClosed());
    }
    return popup;
  }

  private showGroup(group: MenuItemGroup): PopupGroup {
    const visual = this.visualOf(group, ITEM, (id) => new PopupGroup(id));
    visual.setItemSelectionMode(group.getItemSelectionMode());
    // Groups inside this group are flattened into it, whereas showLevel() keeps the groups of a
    // level.
    this.arrange(
      visual,
      'items',
      this.itemsOf(group).map((item) => this.showItem(item)),
    );
    this.arrange(visual, 'customData', this.copiesOf(group.getCustomData()));
    return visual;
  }

  private showItem(item: MenuItem): PopupItem {
    // The select handler is attached once, when the control is made. It reads the selection and
    // the submenu at the time of the event, since later updates may change both.
    const visual = this.visualOf(item, ITEM, (id) => {
      const created = this.withDelegatesOf(item, new PopupItem(id));
      return created.attachSelect(() =>
        this.menu._choose(item, created.getSelected(), !created.getSubmenu()),
      );
    });
    for (const name of UNFIFIED_MENU_ITEMS_PROPS) {
      visual.setProperty(name, item.getProperty(name));
    }
    visual.setTooltip(item.getTooltip_AsString() ?? null);
    // Items inside groups count too. When there are none, the former submenu popup isn't asked
    // for, and update() destroys it.
    visual.setSubmenu(this.itemsOf(item).length > 0 ? this.showLevel(item) : null);
    this.arrange(visual, 'customData', this.copiesOf(item.getCustomData()));
    this.arrange(visual, 'endContent', this.copiesOf(item.getEndContent()));
    return visual;
  }

  /** Without bindings: the copies follow their sources. */
  private copiesOf(sources: Element[]): Element[] {
    // The copy of a source is made once and then reused. An update doesn't refresh its properties,
    // so later values reach it through onPropertyChange(). A source that is being destroyed is
    // left out, and its copy goes at the end of the update.
    return sources
      .filter((source) => !source._bIsBeingDestroyed)
      .map((source) =>
        this.visualOf(source, ITEM, () =>
          source.clone(ITEM, undefined, { cloneChildren: true, cloneBindings: false }),
        ),
      );
  }
}

export default PopupForm;
