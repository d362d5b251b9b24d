/*
 * Shows the picked colour in a field that opens and closes a popup, and passes each choice on
 * through the base class. Palette colours, recent colours and mixed ones come back from the popup
 * as separate callbacks, as they differ in what is remembered. A mixed colour is applied at once,
 * but joins the shared recent colours only when the popup closes. At most one picker is open at a
 * time, which a static field keeps track of.
 */
import CSSConst from '../../common/constants/CSSConst.ts';
import type EventDispatcher from '../../common/EventDispatcher.ts';
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import PropertyEditorEvent from '../events/PropertyEditorEvent.ts';
import ColorPopup from './ColorPopup.ts';
import colors from './colors.ts';
import PickerBase from './PickerBase.ts';

interface Config {
  /** What the colour is for. */
  mode?: 'fill';
  /** What the colour is called; "Color" by default. */
  name?: string;
}

const { PROPERTYEDITOR_PREFIX: EDITOR } = CSSConst;

/** Picks a colour, or null for none. Until then it is black, unless it was made with null. */
export class ColorPicker extends PickerBase<string | null, Config> {
  /** Shared by all colour pickers. */
  static readonly _recentColors = colors.recent;
  /** Whoever tells the outside of the recent colours. */
  static _eventDispatch: EventDispatcher | null = null;
  private static _opened: ColorPicker | null = null;

  static {
    className(this, 'kaw.viz.controls.propertyeditor.pickers.ColorPicker');
  }

  private readonly _field$ = createPart('kawUiTfBrd kawUiTfStd kawUiTfCombo', 'button');
  private readonly _preview$ = createPart(`${EDITOR}colorpicker-background-color`, 'span');
  private _popup: ColorPopup | null = null;
  /** Mixed, and to be remembered once the user has done with it. */
  private _mixed: string | null = null;

  constructor(
    element: HTMLElement | JQuery<HTMLElement>,
    color: string | null = 'rgba(0,0,0,1)',
    config?: Config,
  ) {
    super(element, color, config);
    this._field$
      .addClass(`${EDITOR}colorpicker-pickercontainer`)
      .attr('type', 'button')
      .append(this._preview$, createPart('kawUiTfComboIcon', 'span'))
      .appendTo(this._dom$)
      .on('click', () => (this._popup ? this._close() : this._open()));
    this._showColor();
  }

  /** Shows another colour without telling of it. */
  updateColor(color: string | null | undefined): this {
    // Undefined becomes null here, so it shows no colour, whereas in the constructor it gives the
    // black default.
    this._pickedItem = color ?? null;
    this._showColor();
    return this;
  }

  override destroy(): void {
    this._close();
    super.destroy();
  }

  private _open(): void {
    // The other picker has to close before this one registers, because closing may still add its
    // mixed colour to the recent ones, which the new popup then lists.
    ColorPicker._opened?._close();
    ColorPicker._opened = this;
    this._popup = new ColorPopup(this._field$, this._pickedItem ?? null, {
      pick: (color) => this._pick(color),
      pickRecent: (color) => {
        this._remember(color);
        this._pick(color);
      },
      mix: (color) => {
        // Each step of the mixing overwrites the last, so a long drag leaves one recent colour
        // rather than dozens.
        this._mixed = color;
        this._apply(color);
      },
      close: () => this._close(),
    });
  }

  private _close(): void {
    // Has to come before the popup goes, as remembering may refresh its swatches. It also clears
    // the mixed colour, so closing again remembers nothing twice.
    if (this._mixed) {
      this._remember(this._mixed);
    }
    this._popup?.destroy();
    this._popup = null;
    // Clears the shared slot only if it is this picker's own, since destroying a closed picker
    // must not unregister another that is open.
    ColorPicker._opened = ColorPicker._opened === this ? null : ColorPicker._opened;
  }

  private _pick(color: string | null): void {
    // A picked colour replaces the one being mixed, which is then not remembered on closing.
    this._mixed = null;
    if (color) {
      this._popup?.showInMixer(color);
    }
    this._apply(color);
  }

  private _apply(color: string | null): void {
    this._pickedItem = color;
    this._showColor();
    this._changePickedItem(color);
  }

  private _showColor(): void {
    const name = this._config?.name ?? LangManager.get('PROPERTY_EDITOR_COLOR');
    this._preview$.css('background-color', this._pickedItem ?? '');
    // With a colour the label reads like "Color: rgba(0,0,0,1)"; without one, the filter leaves
    // the bare name.
    this._field$.attr('aria-label', [name, this._pickedItem].filter(Boolean).join(': '));
  }

  private _remember(color: string): void {
    this._mixed = null;
    // The popup and the outside are told only if remembering reports a change.
    if (colors.remember(color)) {
      this._popup?.showRecentColors();
      const { RECENTCOLORS_CHANGED } = PropertyEditorEvent;
      ColorPicker._eventDispatch?._dispatchEvent(
        new PropertyEditorEvent(RECENTCOLORS_CHANGED, this, colors.recent),
      );
    }
  }
}
export default ColorPicker;
