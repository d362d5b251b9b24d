/** Shows a menu as a dialog that fills the screen, with one page for each level. */
import { Element } from '../../ui/core/Element.ts';
import itemGroups from '../../ui/unified/menu/itemGroups.ts';
import { Button } from '../Button.ts';
import { Dialog } from '../Dialog.ts';
import { List } from '../List.ts';
import type { Menu } from '../Menu.ts';
import { MenuItem } from '../MenuItem.ts';
import { MenuListItem } from '../MenuListItem.ts';
import { NavContainer } from '../NavContainer.ts';
import { Page } from '../Page.ts';
import type { Opener } from '../Popover.ts';
import getText from '../shared/getText.ts';
import { type Level, MenuForm, type Pointer } from './MenuForm.ts';

/**
 * Copied to the row under the same name. The text is not among them because a row takes it as its
 * title.
 */
const MENU_LIST_ITEMS_PROPS = ['icon', 'selected', 'startsSection', 'visible', 'enabled'];

export class PhoneForm extends MenuForm {
  private readonly pages = new NavContainer();
  private readonly dialog: Dialog;

  constructor(menu: Menu) {
    super(menu);
    this.dialog = new Dialog({
      showHeader: false,
      stretch: true,
      content: this.pages,
      buttons: new Button({ text: getText('POPUP_CLOSE'), press: () => this.close() }),
      beforeClose: (event) => menu._askToClose(event),
      // Back to the first level once the dialog has closed, so that the next opening doesn't begin
      // in a submenu.
      afterClose: () => {
        this.pages.backToPage(menu.getId('page'));
        menu.fireClosed();
      },
    });
    menu.setAggregation(
      '_dialog',
      this.dialog.addStyleClass('kawMRespMenuDialog kawUiNoContentPadding'),
      true,
    );
  }

  /** Without a title, the menu is named after what it was opened from. */
  open(opener: Opener): void {
    const openerId = opener instanceof Element ? opener.getId() : opener.id;
    const labelId = this.menu.getTitle() ? this.menu.getId('page-title') : openerId;
    // The dialog is kept between openings, so the label of an earlier opener has to go first.
    this.dialog.removeAllAriaLabelledBy();
    this.dialog.addAriaLabelledBy(labelId).open();
  }

  openAt(_pointer: Pointer, opener: Opener): void {
    this.open(opener);
  }

  close(): void {
    this.dialog.close();
  }

  isOpen(): boolean {
    return this.dialog.isOpen();
  }

  onPropertyChange(source: Element, name: string): void {
    // A row isn't changed in place here: the dialog closes instead, and changes of other
    // properties are ignored.
    if (source instanceof MenuItem && (name === 'text' || MENU_LIST_ITEMS_PROPS.includes(name))) {
      this.close();
    }
  }

  protected showAll(): void {
    this.showLevel(this.menu, this.menu.getTitle());
  }

  private showLevel(level: Level, title: string, parentTitle?: string): Page {
    const list = this.visualOf(level, 'list', (id) => new List(id, { showNoData: false }));
    // The page is added before the rows below lead to deeper levels, so the menu's own page comes
    // first in the container, which starts with its first page.
    const page = this.visualOf(level, 'page', (id) => {
      const created = new Page(id, { content: list, navButtonPress: () => this.pages.back() });
      this.pages.addPage(created);
      return created;
    });
    // An empty parent title still counts as a parent: below a menu without a title the button
    // shows, and only its tooltip is empty.
    page.setTitle(title).setShowNavButton(parentTitle !== undefined);
    page.setNavButtonTooltip(parentTitle ? getText('MENU_BACK_TO', parentTitle) : '');

    const items = this.itemsOf(level);
    this.arrange(
      list,
      'items',
      items.map((item) => this.showItem(item, title)),
    );
    list.setInset(items.some((item) => item.getIcon()));
    return page;
  }

  private showItem(item: MenuItem, levelTitle: string): MenuListItem {
    // The press handler and the delegates are attached only when the row is made, so that later
    // updates don't attach them again.
    const row = this.visualOf(item, 'menuinnerlistitem', (id) =>
      this.withDelegatesOf(
        item,
        new MenuListItem(id, { menuItem: item, press: () => this.onPress(item) }),
      ),
    );
    for (const name of MENU_LIST_ITEMS_PROPS) {
      row.setProperty(name, item.getProperty(name));
    }
    row.setTitle(item.getText()).setTooltip(item.getTooltip_AsString() ?? null);
    row.setType(item.getEnabled() ? 'Active' : 'Inactive');
    row.setItemSelectionMode(itemGroups.modeOf(item)).setHasSubItems(this.itemsOf(item).length > 0);
    // An item that has lost its last subitem asks for no page here, so update() destroys the
    // former one and onPress() treats the item as a leaf.
    if (row.getHasSubItems()) {
      this.showLevel(item, item.getText(), levelTitle);
    }
    return row;
  }

  private onPress(item: MenuItem): void {
    const page = this.findVisual<Page>(item, 'page');
    if (page) {
      this.pages.to(page);
    } else {
      this.close();
    }
    const toggles = !page && itemGroups.modeOf(item) !== 'None';
    // When toggling, the opposite of the present state is handed on: true !== true gives false,
    // false !== true gives true. Otherwise toggles is false and the state is passed as it is.
    this.menu._choose(item, item.getSelected() !== toggles, !page);
  }
}

export default PhoneForm;
