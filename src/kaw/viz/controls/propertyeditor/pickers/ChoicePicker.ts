/*
 * Shows the present choice in a field and, on a click, builds a floating list with a button for
 * each choice. Subclasses supply the choices, their names and drawings, and what choosing one
 * does; the open and close logic stays here. The list exists only while it is open, and _list$
 * tells which of the two states holds. Picking a cell, pressing outside or destroying the picker
 * ends in the same closing step.
 */
import PageGeometry from '../../../../ui/dom/PageGeometry.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import LangManager from '../../common/managers/LangManager.ts';
import createPart from '../../common/utils/createPart.ts';
import holdTab from '../../common/views/holdTab.ts';
import watchOutside from '../../common/views/watchOutside.ts';
import PickerBase from './PickerBase.ts';

type Part = JQuery<HTMLElement>;

/** Picks one of several drawn choices: its field shows the present one, and opens a list of all. */
export abstract class ChoicePicker<
  Choice,
  Item = Choice,
  Config extends object = object,
> extends PickerBase<Item, Config> {
  _list$: Part | null = null;
  readonly _current$: Part;
  readonly _prefix: string;
  private readonly _label: string;

  private readonly _field$ = createPart('kawUiTfBrd kawUiTfStd kawUiTfCombo');
  private _stopWatching: (() => void) | undefined;
  private _releaseTab: (() => void) | undefined;

  constructor(
    name: string,
    element: HTMLElement | JQuery<HTMLElement>,
    item?: Item,
    config?: Config,
  ) {
    super(element, item, config);
    this._prefix = `${CSSConst.PROPERTYEDITOR_PREFIX}${name}`;
    // Left empty here: the subclass draws the present choice into it once its own fields are set.
    this._current$ = createPart('');
    this._label = LangManager.get(`PROPERTY_EDITOR_${name.toUpperCase()}`);
    const arrow$ = createPart('kawUiTfComboIcon', 'button');
    arrow$.attr({ type: 'button', 'aria-label': this._label });
    this._field$
      .addClass(`${this._prefix}-container`)
      .append(this._current$, arrow$)
      .appendTo(this._dom$)
      .on('click', () => (this._list$ ? this._closeList() : this._openList()));
  }

  override destroy(): void {
    this._closeList();
    super.destroy();
    this._field$.remove();
  }

  abstract _choices(): readonly Choice[];
  /** For those who don't see the drawing. */
  abstract _nameOf(choice: Choice): string;
  /** Draws a choice into its cell of the list. */
  abstract _drawChoice(cell$: Part, choice: Choice): void;
  abstract _choose(choice: Choice): void;

  private _openList(): void {
    const list$ = createPart(`${this._prefix}-list`).css('position', 'absolute');
    list$.attr({ role: 'dialog', 'aria-label': this._label });
    list$.appendTo(document.body);

    // The choices are asked for on each opening and never in the constructor, since fields of a
    // subclass are not yet initialised while this constructor runs.
    for (const choice of this._choices()) {
      const cell$ = createPart(`${this._prefix}-list-cell`, 'button');
      cell$.attr({ type: 'button', 'aria-label': this._nameOf(choice) });
      cell$.appendTo(list$).on('click', () => {
        this._choose(choice);
        this._closeList();
      });
      this._drawChoice(cell$, choice);
    }
    this._list$ = list$;
    this._placeList(list$);
    this._releaseTab = holdTab(list$[0], () => this._closeList());
    // The field counts as inside, so a press on it is left to its own click handler, which closes
    // the open list.
    const isInside = (node: Node) => [list$, this._field$].some((part$) => part$[0].contains(node));
    this._stopWatching = watchOutside(isInside, () => this._closeList());
  }

  /** Over the field, but whole in the window. */
  private _placeList(list$: Part): void {
    const { x: left, y: top } = PageGeometry.placeOf(this._field$[0]);
    const { width, height } = PageGeometry.windowSize();
    const { x, y } = PageGeometry.scrolled();
    const rightmost = x + width - (list$.outerWidth() ?? 0);
    const lowest = y + height - (list$.outerHeight() ?? 0);
    // The list moves left or up just as far as needed: a 200 wide list for a field at 700 in an
    // unscrolled window of 800 lands at 600. The outer max keeps a list larger than the window
    // from starting at a negative position.
    list$.css({
      left: Math.max(0, Math.min(left, rightmost)),
      top: Math.max(0, Math.min(top + 2, lowest)),
    });
  }

  /**
   * Also runs with no list open, as from destroy. The two release functions are kept after use, so
   * they have to bear a further call.
   */
  private _closeList(): void {
    this._stopWatching?.();
    this._releaseTab?.();
    this._list$?.remove();
    this._list$ = null;
  }
}
export default ChoicePicker;
