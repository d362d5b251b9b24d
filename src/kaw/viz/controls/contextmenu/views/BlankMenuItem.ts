/*
 * Fills a menu that would otherwise be empty with one line of localized text.
 */
import CSSConst from '../../common/constants/CSSConst.ts';
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';
import MenuItemView, { type MenuItemDescriptor } from './MenuItemView.ts';

const { CONTEXTMENU_PREFIX: MENU } = CSSConst;

/** Says that there is nothing to choose. */
export class BlankMenuItem extends MenuItemView {
  static {
    className(this, 'kaw.viz.controls.contextmenu.views.BlankMenuItem');
  }

  constructor(descriptor: MenuItemDescriptor) {
    // The text comes after the spread and so wins over one in the descriptor. Menu passes no click
    // here, so execute answers false and a click leaves the menu open.
    super({ ...descriptor, text: LangManager.get('VIZ_CONTEXTMENU_NO_MENU_ITEMS') });
    this.root$.addClass(`${MENU}blank-MnuItem`);
    this._text$.addClass(`${MENU}blank-MnuItmTxt`);
  }
}
export default BlankMenuItem;
