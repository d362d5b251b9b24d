import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { AccessibilityInfo } from '../ui/core/Control.ts';
import ImageRenderer from './ImageRenderer.ts';
import testLoad from './imageUtils/testLoad.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import getText from './shared/getText.ts';
import { PressableControl } from './shared/PressableControl.ts';
import './library.ts';

/** Shows a picture. Once somebody listens to its `press`, it is a button. */
export class Image extends PressableControl {
  static {
    declareClass(this, 'kaw.m.Image', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.ui.core.IFormContent'],
        properties: {
          src: { type: 'kaw.ui.core.URI', group: 'Data', defaultValue: null },
          /** Shown while the image is pressed. */
          activeSrc: { type: 'kaw.ui.core.URI', group: 'Data', defaultValue: '' },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          /** Screen readers pass over the image, unless it has an `alt` or can be pressed. */
          decorative: { type: 'boolean', defaultValue: true },
          alt: { type: 'string', defaultValue: null },
          /** For icons, which take the same settings: the source is loaded as it is on every screen. */
          densityAware: { type: 'boolean', defaultValue: false },
          mode: { type: 'kaw.m.ImageMode', defaultValue: 'Image' },
          /** Values of CSS, for the mode Background. */
          backgroundSize: { type: 'string', defaultValue: 'cover' },
          backgroundPosition: { type: 'string', defaultValue: 'initial' },
          backgroundRepeat: { type: 'string', defaultValue: 'no-repeat' },
        },
        associations: ariaAssociations,
        events: { press: {}, load: {}, error: {} },
      },
      renderer: ImageRenderer,
    });
  }

  constructor(...args: Arguments<Image>) {
    super(...args);
  }

  declare _isPressed: boolean;
  /** The source whose fate the listeners hear or have heard, and what loads it. */
  declare _testedSrc: string | null;
  declare _test: HTMLImageElement | undefined;

  override exit(): void {
    testLoad.cancel(this._test);
  }

  /** A background tells nobody whether it was loaded, so both modes find that out on the side. */
  override onAfterRendering(): void {
    const src = this.getSrc();
    if (src !== this._testedSrc && (this.hasListeners('load') || this.hasListeners('error'))) {
      testLoad.cancel(this._test);
      this._testedSrc = src;
      this._test = src
        ? testLoad.start(
            src,
            () => this.fireLoad(),
            () => this.fireError(),
          )
        : undefined;
    }
  }

  override getAccessibilityInfo(): AccessibilityInfo | null {
    if (this._isDecorative()) {
      return null;
    }
    const focusable = this.hasListeners('press');
    return {
      role: focusable ? 'button' : 'img',
      type: getText(focusable ? 'ACC_CTR_TYPE_BUTTON' : 'ACC_CTR_TYPE_IMAGE'),
      description: this._getDescription(),
      focusable,
    };
  }

  override ontouchstart(): void {
    this._showPressed(true);
  }

  override ontouchend(): void {
    this._showPressed(false);
  }

  override ontouchcancel(): void {
    this._showPressed(false);
  }

  _isDecorative(): boolean {
    return this.getDecorative() && !this.getAlt() && !this.hasListeners('press');
  }

  _getDescription(): string {
    return this.getAlt() || this.getTooltip_AsString() || '';
  }

  _getShownSrc(): string | null {
    return (this._isPressed && this.getActiveSrc()) || this.getSrc();
  }

  _showPressed(isPressed: boolean): void {
    if (this.getActiveSrc() && isPressed !== !!this._isPressed) {
      this._isPressed = isPressed;
      this.invalidate();
    }
  }
}

export default Image;
