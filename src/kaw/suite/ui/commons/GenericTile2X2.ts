/*
 * Shows a header, an optional picture and several content areas, with extra controls for the
 * loading and failed states. init creates the fixed helper controls once, and onBeforeRendering
 * copies the current properties into them and passes the disabled state to the areas. Presses from
 * pointer and keyboard meet in ontap. The accessible label is put together from the header texts
 * and the areas, and is written again when the focus comes in.
 */
import { HBox } from '../../../m/HBox.ts';
import type { Image } from '../../../m/Image.ts';
import ImageHelper from '../../../m/ImageHelper.ts';
import { Text } from '../../../m/Text.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import { Icon } from '../../../ui/core/Icon.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import GenericTile2X2Renderer from './GenericTile2X2Renderer.ts';
import './library.ts';
import altTextOf from './tiles/altTextOf.ts';
import getText from './util/getText.ts';

/**
 * Not every control can be disabled this way, so the method is optional and areas without it are
 * passed over.
 */
interface Area extends Control {
  setDisabled?(disabled: boolean, suppressInvalidate?: boolean): unknown;
}

/** A tile of double width and height, with several areas below its header. */
export class GenericTile2X2 extends Control {
  static {
    // One definition serves four properties: the two headers, the image description and the failed
    // text.
    const text = { type: 'string', defaultValue: '' };
    const textPart = { type: 'kaw.m.Text', multiple: false, visibility: 'hidden' } as const;
    declareClass(this, 'kaw.suite.ui.commons.GenericTile2X2', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          header: text,
          subheader: text,
          headerImage: { type: 'kaw.ui.core.URI', defaultValue: '' },
          imageDescription: text,
          /** Shown in place of the usual text when the tile can't be loaded. */
          failedText: text,
          state: { type: 'kaw.suite.ui.commons.LoadState', defaultValue: 'Loaded' },
        },
        defaultAggregation: 'tileContent',
        aggregations: {
          tileContent: {
            type: 'kaw.ui.core.Control',
            singularName: 'tileContent',
            bindable: true,
          },
          titleText: textPart,
          failedMessageText: textPart,
        },
        events: { press: {} },
      },
      renderer: GenericTile2X2Renderer,
    });
  }

  declare _title: Text;
  declare _failedText: Text;
  declare _warningIcon: Icon;
  declare _busy: Control;
  /**
   * Exists just while a header image is set.
   */
  declare _headerImage: Icon | Image | undefined;

  constructor(...args: Arguments<GenericTile2X2>) {
    super(...args);
  }

  /**
   * The two texts become aggregations, while the icon and the busy overlay are kept in fields
   * alone. That difference decides what exit has to destroy.
   */
  override init(): void {
    this._title = createText(this.getId('title')).addStyleClass('kawSuiteGTTitle');
    this._failedText = createText(this.getId('failed-txt')).addStyleClass('kawSuiteGTFailed');
    this.setAggregation('titleText', this._title, true);
    this.setAggregation('failedMessageText', this._failedText, true);
    this._warningIcon = new Icon(this.getId('warn-icon'), {
      src: 'kaw-icon://notification',
      size: '1.37rem',
    }).addStyleClass('kawSuiteGTFtrFldIcnMrk');
    this._busy = new HBox(this.getId('overlay'), { busyIndicatorDelay: 0 });
    this._busy.addStyleClass('kawSuiteGenericTile2X2Loading');
  }

  override exit(): void {
    // These controls are not put into an aggregation by this class, so they are destroyed by hand.
    // The header image may never have been made.
    this._warningIcon.destroy();
    this._busy.destroy();
    this._headerImage?.destroy();
  }

  setHeaderImage(src: string | null | undefined): this {
    if (src) {
      const id = this.getId('icon-image');
      const classes = ['kawSuiteGTHdrIconImage'];
      // The former control is handed in along with the new address, and the field takes whatever
      // comes back.
      this._headerImage = ImageHelper.getImageControl(
        id,
        this._headerImage,
        this,
        { src },
        classes,
      );
    } else {
      this._headerImage?.destroy();
      // Cleared after the destroy, so that neither the renderer nor exit meets a destroyed
      // control.
      this._headerImage = undefined;
    }
    return this.setProperty('headerImage', src);
  }

  getHeaderAltText(): string {
    // Empty parts leave no blank line: the header "Sales" with no subheader and the description
    // "Chart" gives two lines, "Sales" and "Chart".
    return [this.getHeader(), this.getSubheader(), this.getImageDescription()]
      .filter(Boolean)
      .join('\n');
  }

  getBodyAltText(): string {
    return this.getTileContent()
      .map(altTextOf)
      .filter((text) => text !== undefined)
      .join('\n');
  }

  _getLabel(): string {
    return [this.getHeaderAltText(), this.getBodyAltText()].filter(Boolean).join('\n');
  }

  /** Contents change without the tile, so its label may be out of date. */
  override onfocusin(): void {
    this.getDomRef()?.setAttribute('aria-label', this._getLabel());
  }

  /**
   * Runs before each rendering, so the setters of header, failed text and state need not update
   * the inner controls themselves. The true arguments suppress invalidation, since a rendering is
   * already under way.
   */
  override onBeforeRendering(): void {
    const isDisabled = this.getState() === 'Disabled';
    for (const area of this.getTileContent() as Area[]) {
      area.setDisabled?.(isDisabled, true);
    }
    // An empty failed text falls back to the usual message, which then serves as both text and
    // tooltip.
    const failedText = this.getFailedText() || getText('INFOTILE_CANNOT_LOAD_TILE');
    this._title.setProperty('text', this.getHeader(), true);
    this._failedText.setProperty('text', failedText, true);
    this._failedText.setAggregation('tooltip', failedText, true);
    this._busy.setBusy(this.getState() === 'Loading');
  }

  override ontap(): void {
    // Just the Disabled state blocks a press; a tile that is loading or has failed still fires it.
    if (this.getState() !== 'Disabled') {
      this.firePress();
    }
  }

  override onkawselect(event: ControlEvent): void {
    // The default action of the key is cancelled even when the tile is disabled and ontap then
    // does nothing.
    event.preventDefault();
    this.ontap();
  }
}
export default GenericTile2X2;

/**
 * Both texts of the tile are limited to two lines.
 */
function createText(id: string): Text {
  const text = new Text(id, { maxLines: 2 });
  text.cacheLineHeight = false;
  return text;
}
