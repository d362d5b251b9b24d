/*
 * Offers a row of three buttons, of which at most one looks pressed. A click first repaints the
 * whole row and then passes the alignment to the base class, which holds the picked value. The
 * base constructor has to run before the row is built, as the row goes into the element it
 * provides.
 */
import CSSConst from '../../common/constants/CSSConst.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import PickerBase from './PickerBase.ts';

const { PROPERTYEDITOR_PREFIX: EDITOR } = CSSConst;
const PICKER = `${EDITOR}alignmentpicker`;
const ALIGNMENTS = ['left', 'center', 'right'] as const;

type Alignment = (typeof ALIGNMENTS)[number];

/** On which side a text stands. */
export class AlignmentPicker extends PickerBase<Alignment> {
  static {
    className(this, 'kaw.viz.controls.propertyeditor.pickers.AlignmentPicker');
  }

  private readonly _buttons = new Map<Alignment, JQuery<HTMLElement>>();

  constructor(...given: ConstructorParameters<typeof PickerBase<Alignment>>) {
    super(...given);
    const row$ = createPart(`${EDITOR}view-item-row`).appendTo(this._dom$);
    row$.addClass(`${EDITOR}view-item-padding-bottom`);

    for (const alignment of ALIGNMENTS) {
      const button$ = createPart(`${PICKER}-button`, 'button').addClass(`${EDITOR}icon`);
      button$.attr({ type: 'button', 'aria-label': alignment }).appendTo(row$);
      button$.on('click', () => {
        this._showSelected(alignment);
        this._changePickedItem(alignment);
      });
      this._buttons.set(alignment, button$);
    }
    // Center is a default for the eye only: this call neither stores it nor tells of a change.
    this._showSelected(this._pickedItem ?? 'center');
  }

  private _showSelected(selected: Alignment): void {
    for (const [alignment, button$] of this._buttons) {
      // With right selected, its button gets selected-right, while the others get unselected-left
      // and unselected-center.
      const isSelected = alignment === selected;
      button$.toggleClass(`${PICKER}-selected-${alignment}`, isSelected);
      button$.toggleClass(`${PICKER}-unselected-${alignment}`, !isSelected);
      button$.attr('aria-pressed', String(isSelected));
    }
  }
}
export default AlignmentPicker;
