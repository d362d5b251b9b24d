/*
 * Lays out a palette, a swatch for no colour, the recent colours and a mixer that a toggle
 * reveals, all in a container on the page body. It holds no picked colour itself: each press or
 * mixing step goes to the callbacks, and the picker answers through showInMixer and
 * showRecentColors. The constructor builds the parts, attaches them, places the popup and only
 * then starts to watch for resizing, Tab and outside presses. Whoever creates a popup has to
 * destroy it, or these watchers stay behind.
 */
import { Label } from '../../../../m/Label.ts';
import { ToggleButton } from '../../../../m/ToggleButton.ts';
import { ColorPicker as ColorMixer } from '../../../../ui/commons/ColorPicker.ts';
import { HTML } from '../../../../ui/core/HTML.ts';
import PageGeometry from '../../../../ui/dom/PageGeometry.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import LangManager from '../../common/managers/LangManager.ts';
import createPart from '../../common/utils/createPart.ts';
import holdTab from '../../common/views/holdTab.ts';
import watchOutside from '../../common/views/watchOutside.ts';
import OwnedParts from '../utils/OwnedParts.ts';
import ColorButton from './ColorButton.ts';
import colors from './colors.ts';

interface Callbacks {
  /** Null stands for no colour. */
  pick(color: string | null): void;
  pickRecent(color: string): void;
  /** The user is mixing a colour. */
  mix(color: string): void;
  close(): void;
}

const { PROPERTYEDITOR_PREFIX: EDITOR } = CSSConst;
const NO_COLOR = 'transparent';
const START = 'rgba(0,0,0,1)';
const LEAST_HEIGHT = 100;

/** The colours that a colour picker offers while it is open. There is only one at a time. */
export class ColorPopup {
  private readonly _field$: JQuery<HTMLElement>;
  private readonly _callbacks: Callbacks;
  private readonly _root$ = createPart(`${EDITOR}colorpicker-views-container`);
  private readonly _parts = new OwnedParts();
  private readonly _mixer: ColorMixer;
  private readonly _recent$ = createPart('recentColorsContainer');
  private readonly _recentSwatches: ColorButton[] = [];
  private readonly _stopWatching: () => void;
  private readonly _releaseTab: () => void;

  constructor(field$: JQuery<HTMLElement>, color: string | null, callbacks: Callbacks) {
    this._field$ = field$;
    this._callbacks = callbacks;
    // Without a colour the mixer still needs a starting point, so it begins at opaque black.
    this._mixer = new ColorMixer({ colorString: forMixer(color ?? START) });
    this._build();
    this._root$.appendTo(document.body);
    this.showRecentColors();
    // The container must be on the page and filled by now, since its height decides whether it
    // fits below the field.
    this._locate();
    // As an arrow function in a field, _locate keeps its this, and destroy can remove the very
    // same function.
    window.addEventListener('resize', this._locate);
    this._root$.attr({ role: 'dialog', 'aria-label': field$.attr('aria-label') ?? null });
    this._releaseTab = holdTab(this._root$[0], () => callbacks.close());
    // A press on the field counts as inside, so that only the field's click handler closes the
    // popup then.
    const isInside = (node: Node) => [this._root$, field$].some((part$) => part$[0].contains(node));
    this._stopWatching = watchOutside(isInside, () => callbacks.close());
  }

  showInMixer(color: string): void {
    this._mixer.setColorString(forMixer(color));
  }

  /** The latest one stands out. */
  showRecentColors(): void {
    // Swatches are reused by position: with two present and three colours, two are recoloured and
    // a third is added.
    for (const [index, color] of colors.recent.entries()) {
      const present = this._recentSwatches[index];
      if (present) {
        // The press handler reports the tooltip, so it has to change along with the colour, or the
        // swatch would still report its former one.
        present.setColor(color).setTooltip(color);
      } else {
        const swatch = this._addSwatch(this._recent$, color, (picked) =>
          this._callbacks.pickRecent(picked),
        );
        this._recentSwatches.push(swatch);
      }
    }
    this._recentSwatches[0]?.addStyleClass('colorButtonSelected');
  }

  destroy(): void {
    window.removeEventListener('resize', this._locate);
    this._stopWatching();
    this._releaseTab();
    this._parts.destroy();
    this._root$.remove();
  }

  private _build(): void {
    const addRow = () => createPart(`${EDITOR}colorpicker-row`).appendTo(this._root$);
    addRow();
    const palette$ = addRow();
    for (const color of colors.palette) {
      this._addSwatch(palette$, color, (picked) => this._callbacks.pick(picked));
    }
    this._addNoColor(palette$);

    const recentLabel = new Label({ text: textOf('RECENTCOLORS') });
    this._parts.place(recentLabel.addStyleClass('recentColorLabel'), addRow());
    this._recent$.appendTo(addRow());
    this._addMixer(addRow());
  }

  /** The swatch is read for its colour, which changes with the recent ones. */
  private _addSwatch(
    parent$: JQuery<HTMLElement>,
    color: string,
    pick: (color: string) => void,
  ): ColorButton {
    const swatch = ColorButton.create({
      color,
      tooltip: color,
      press: () => pick(swatch.getTooltip_AsString() ?? color),
    });
    return this._parts.place(swatch.addStyleClass('colorButton'), parent$);
  }

  private _addNoColor(palette$: JQuery<HTMLElement>): void {
    const text = textOf('NOCOLOR');
    const choose = () => this._callbacks.pick(null);
    // The tooltip becomes a readable text here, which is no colour. That does no harm, as choose
    // ignores what it is given and picks null.
    this._addSwatch(palette$, NO_COLOR, choose).setTooltip(text);

    const span$ = createPart('kawUiBtnS noColorText', 'span').text(text);
    // The id is fixed, which relies on there being one popup at a time.
    const control = new HTML({ id: 'noColorText', content: span$[0].outerHTML });
    this._parts.place(control, palette$).getId();
    // The handler sits on the row and filters by class, so it also works for a span that is
    // rendered later or anew.
    palette$.on('click', '.noColorText', choose);
  }

  private _addMixer(row$: JQuery<HTMLElement>): void {
    const toggle = new ToggleButton({
      text: textOf('MORE'),
      press: () => {
        this._mixer.toggleStyleClass('visible', toggle.getPressed());
        // Showing or hiding the mixer changes the height, so the popup may now belong on the other
        // side of the field.
        this._locate();
      },
    });
    this._mixer.attachLiveChange((event) => {
      // An event without alpha counts as opaque: 10, 20 and 30 give rgba(10,20,30,1).
      const { r, g, b, h, alpha = 1 } = event.getParameters();
      if (h !== 360) {
        this._callbacks.mix(`rgba(${r},${g},${b},${alpha})`);
      }
    });
    this._parts.place(toggle, row$);
    this._parts.place(this._mixer, row$);
  }

  /** Beside the property editor, below the field where there is room. */
  private readonly _locate = (): void => {
    const editor$ = this._field$.closest(`.${EDITOR}main`);
    const { y: fieldTop, x: fieldLeft } = PageGeometry.placeOf(this._field$[0]);
    const height = Math.max(this._root$.height() ?? 0, LEAST_HEIGHT);
    const page = Math.max(document.body.offsetHeight, PageGeometry.windowSize().height);
    // On a page of 800 with a popup 300 high, a field at 100 gives 432, below 780, so the popup
    // opens at 126. A field at 600 gives 932, so it goes above, at 600 - 300 - 12 = 288.
    const isBelow = fieldTop + 32 + height < page - 20;
    const top = isBelow ? fieldTop + 26 : fieldTop - height - 12;
    // Outside a property editor, the popup lines up with the field instead.
    const left = editor$.length > 0 ? PageGeometry.placeOf(editor$[0]).x - 10 : fieldLeft;
    this._root$.css({ left: Math.max(0, left), top: Math.max(0, top) });
  };
}
export default ColorPopup;

const textOf = (key: string) => LangManager.get(`PROPERTY_EDITOR_COLORPICKER_${key}`);

/** Without a point, its opacity of 0 would pass for a missing one. */
function forMixer(color: string): string {
  // Turns rgba(1,2,3,0) into rgba(1,2,3,0.0), and leaves 0.5 or any other opacity above 0 alone.
  // The pattern has a single group, so $10 reads as $1 followed by a 0.
  return color.replace(/^(rgba\((?:[^,]*,){3})\s*0+(?:\.0*)?\s*\)$/, '$10.0)');
}
