/*
 * Declares a card control and looks after the one child that is not an aggregation, its picture.
 * Before each rendering the picture is brought into line with the icon path, so that the renderer
 * finds either a current control or undefined.
 */
import ImageHelper from '../../../m/ImageHelper.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import BusinessCardRenderer from './BusinessCardRenderer.ts';
import './library.ts';

/** Introduces a business object or a person: its kind, a picture, two titles and what else is to be said. */
export class BusinessCard extends Control {
  static {
    const text = { type: 'string', defaultValue: null };
    const control = { type: 'kaw.ui.core.Control', multiple: false };
    declareClass(this, 'kaw.suite.ui.commons.BusinessCard', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          type: text,
          /** Of an icon or a picture. */
          iconPath: { type: 'kaw.ui.core.URI', defaultValue: null },
          secondTitle: text,
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          imageTooltip: text,
        },
        defaultAggregation: 'content',
        aggregations: { content: control, firstTitle: control },
      },
      renderer: BusinessCardRenderer,
    });
  }

  /**
   * Kept outside the aggregations, so the card has to destroy it itself, in exit or when the path
   * is cleared.
   */
  declare _image: ReturnType<typeof ImageHelper.getImageControl> | undefined;

  constructor(...args: Arguments<BusinessCard>) {
    super(...args);
  }

  override exit(): void {
    this._image?.destroy();
  }

  override onBeforeRendering(): void {
    const src = this.getIconPath();
    if (src) {
      const settings = { src, tooltip: this.getImageTooltip() };
      // The present image is handed over together with the new settings, and the field takes
      // whatever comes back, as that may be another control.
      this._image = ImageHelper.getImageControl(this.getId('image'), this._image, this, settings);
    } else {
      this._image?.destroy();
      // The reference must go as well, or the renderer would be given a destroyed control.
      this._image = undefined;
    }
  }
}
export default BusinessCard;
