/*
 * Adds a tick to a plain entry, and keeps its state in the classes of the root element instead of
 * in a field. Running the entry flips the tick first and then calls the click of the descriptor.
 */
import CSSConst from '../../common/constants/CSSConst.ts';
import className from '../../common/utils/className.ts';
import MenuItemView, { type MenuItemDescriptor } from './MenuItemView.ts';

const { CONTEXTMENU_PREFIX: MENU } = CSSConst;

/** An entry that is on or off. */
export class CheckedMenuItem extends MenuItemView {
  static {
    className(this, 'kaw.viz.controls.contextmenu.views.CheckedMenuItem');
  }

  constructor(descriptor: MenuItemDescriptor) {
    super(descriptor);
    this._icon$.hide();
    this.root$.attr('role', 'menuitemcheckbox');
    this.setChecked(descriptor.checked);
  }

  setChecked(isChecked: unknown): void {
    // Null and undefined count as unticked.
    this.root$
      .attr('aria-checked', String(!!isChecked))
      .toggleClass(`${MENU}MnuItmIco-Show`, !!isChecked)
      .toggleClass(`${MENU}MnuItmIco-Hide`, !isChecked);
    this._inner$
      .toggleClass(`${MENU}MnuItm-Show`, !!isChecked)
      .toggleClass(`${MENU}MnuItm-Hide`, !isChecked);
  }

  checked(): boolean {
    // Reads the class that setChecked toggles, so the two must use the same name.
    return this.root$.hasClass(`${MENU}MnuItmIco-Show`);
  }

  protected override _onExecute(): void {
    // The base calls this after its checks, so a disabled entry keeps its tick.
    this.setChecked(!this.checked());
    super._onExecute();
  }
}
export default CheckedMenuItem;
