/*
 * Draws the button of one group and opens a new DropDownList on each click. Two states are kept
 * apart: _picked is what the user last chose in the list, _selected is what the owner has marked
 * through selectedType. A pick only sends TYPE_CHANGED; the button looks different once the owner
 * calls selectedType.
 */
import CSSConst from '../common/constants/CSSConst.ts';
import UIControl from '../common/UIControl.ts';
import className from '../common/utils/className.ts';
import createPart from '../common/utils/createPart.ts';
import pressable from '../common/utils/pressable.ts';
import SwitchBarEvent from './SwitchBarEvent.ts';
import type { SwitchType } from './SwitchType.ts';
import DropDownList from './views/DropDownList.ts';
import DropDownListEvent from './views/DropDownListEvent.ts';
import typeIcon from './views/typeIcon.ts';

const { SWITCHBAR_PREFIX: BAR } = CSSConst;

/** The button of a group of chart types. It shows the selected type, or else the group's first. */
export class Switcher extends UIControl {
  static {
    className(this, 'kaw.viz.controls.switchbar.Switcher');
  }

  private readonly _caption: string;
  private readonly _types: readonly SwitchType[];
  private readonly _icon$ = createPart(`${BAR}switcher-icon`, 'span');
  private _picked: SwitchType | undefined;
  private _selected: SwitchType | undefined;
  private _list: DropDownList | undefined;

  constructor(element: HTMLElement, caption: string, types: readonly SwitchType[]) {
    super(element);
    this._caption = caption;
    this._types = types;
    pressable(this._dom$, caption)
      .addClass(`${BAR}switcher`)
      .attr('title', caption)
      .append(this._icon$, createPart(`${BAR}switcher-arrow`, 'span'))
      .on('click', () => this._open());
    this.selectedType(null);
  }

  /** Marks the type, if the group has it. */
  selectedType(id: string | null): void {
    this._selected = this._types.find((type) => type.id === id);
    // Needs at least one type, or the destructuring throws. With groups from parseGroups that
    // holds.
    const { icon, srcIcon } = this._selected ?? this._types[0];
    this._dom$.toggleClass(`${BAR}switcher-selected`, !!this._selected);
    this._icon$
      .empty()
      .append(
        srcIcon ? createPart(`${BAR}chart-icon`, 'img').attr('src', srcIcon) : typeIcon(icon),
      );
  }

  /** What the user has picked. */
  selectedTypeObject(): SwitchType | undefined {
    return this._picked;
  }

  override destroy(): void {
    // The list is a child of the body, not of this button, so it would stay open without this.
    this._list?.close();
    super.destroy();
  }

  private _open(): void {
    const list = new DropDownList(document.createElement('div'), this._caption, this._types);
    list.addEventListener(DropDownListEvent.ITEM_SELECTED, ({ data }) => {
      // Stored before the event goes out, as listeners read the pick through selectedTypeObject()
      // during the call.
      this._picked = data.selectedTypeObject;
      this._dispatchEvent(new SwitchBarEvent(SwitchBarEvent.TYPE_CHANGED, this));
    });
    this._list = list;
    // The mark belongs to the list, and each opening makes a new one, so it is set again here.
    if (this._selected) {
      list.updateSelectedUI(this._selected.caption);
    }
    list.open(this._dom$);
  }
}
export default Switcher;
