/*
 * Before each rendering this control has ImageHelper turn its source into an icon or an image and
 * holds the result in `_image`, which the renderer then writes. The child lives on between
 * renderings and ends with this control.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { Icon } from '../ui/core/Icon.ts';
import type { Image } from './Image.ts';
import ImageContentRenderer from './ImageContentRenderer.ts';
import ImageHelper from './ImageHelper.ts';
import './library.ts';

/** The content of a tile that shows an icon or a picture. */
export class ImageContent extends Control {
  static {
    declareClass(this, 'kaw.m.ImageContent', {
      metadata: {
        library: 'kaw.m',
        properties: {
          src: { type: 'kaw.ui.core.URI', defaultValue: '' },
          /** What screen readers say for it. */
          description: { type: 'string', defaultValue: '' },
        },
      },
      renderer: ImageContentRenderer,
    });
  }

  declare _image: Icon | Image | undefined;

  constructor(...args: Arguments<ImageContent>) {
    super(...args);
  }

  override exit(): void {
    // No aggregation holds the child, so destroying this control would otherwise leave it behind.
    this._image?.destroy('KeepDom');
  }

  getAltText(): string {
    return this.getDescription();
  }

  override onBeforeRendering(): void {
    const src = this.getSrc();
    // With an empty source the former child stays in `_image`; the renderer checks the source
    // again and leaves it out.
    if (src) {
      const settings = { src, alt: this.getDescription(), useIconTooltip: false };
      // Handing back the former child keeps it while the source is the same; for another source
      // the helper destroys it before it creates one with this id.
      this._image = ImageHelper.getImageControl(this.getId('image'), this._image, this, settings);
    }
  }
}

export default ImageContent;
