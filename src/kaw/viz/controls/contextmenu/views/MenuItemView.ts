/*
 * Draws one entry from its descriptor as a list item with an icon and a text, and runs it on
 * request. It binds no events itself: Menu listens on the root element and calls execute, whose
 * answer decides whether the menus close. Subclasses change the look in their constructor and the
 * action in _onExecute.
 */
import CSSConst from '../../common/constants/CSSConst.ts';
import createPart from '../../common/utils/createPart.ts';

type Wrapped = JQuery<HTMLElement>;

/** An entry of the open menu. */
export interface MenuItemDescriptor {
  /**
   * Without a value, or with false, Menu draws a plain entry.
   */
  menuItemType?: 'checked' | 'separator' | 'blank' | false;
  name?: string;
  text?: string;
  tooltip?: string;
  icon?: string;
  checked?: boolean | null;
  disabled?: boolean;
  click?: () => void;
  submenu?: MenuItemDescriptor[];
}

const { CONTEXTMENU_PREFIX: MENU } = CSSConst;

/** Shows an entry, and runs it when it is clicked. */
export class MenuItemView {
  readonly root$: Wrapped = createPart(`${MENU}MnuItm`, 'li');
  protected readonly _inner$: Wrapped = createPart(`${MENU}MnuItmInner`);
  protected readonly _icon$: Wrapped = createPart(`${MENU}MnuItmIco`, 'span');
  protected readonly _text$: Wrapped = createPart(`${MENU}MnuItmTxt`, 'span');
  protected readonly _descriptor: MenuItemDescriptor;

  constructor(descriptor: MenuItemDescriptor) {
    const { text = '', tooltip, icon, disabled } = descriptor;
    this._descriptor = descriptor;
    this.root$.attr({ role: 'menuitem', 'aria-disabled': String(!!disabled) });
    // The label is set as text, so markup in it shows as characters.
    this.root$.append(this._inner$.append(this._icon$, this._text$.text(text)));
    if (tooltip) {
      this.root$.attr('title', tooltip);
    }
    if (icon) {
      this._icon$.append(createPart('', 'img').attr('src', icon));
    }
    this.root$.toggleClass(`${MENU}MnuItm-Disabled`, !!disabled);
  }

  /** Answers whether there was something to run. */
  execute(): boolean {
    // Read when the entry runs, whereas the class and the ARIA state were set once at
    // construction.
    const { click, disabled } = this._descriptor;
    if (!click || disabled) {
      return false;
    }
    this._onExecute();
    return true;
  }

  /**
   * A hook for subclasses, reached only past the checks in execute; an override has to call super
   * for the click to happen.
   */
  protected _onExecute(): void {
    this._descriptor.click?.();
  }
}
export default MenuItemView;
