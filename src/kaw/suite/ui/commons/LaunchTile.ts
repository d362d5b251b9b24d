/*
 * Keeps a title, an icon and a link, and reports a tap or the Enter key as one press event with
 * the title and link. It doesn't navigate itself. The icon is a child control made from the source
 * address, kept in a field that the setter replaces and exit destroys.
 */
import type { Image } from '../../../m/Image.ts';
import ImageHelper from '../../../m/ImageHelper.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { Icon } from '../../../ui/core/Icon.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import LaunchTileRenderer from './LaunchTileRenderer.ts';
import './library.ts';

const ICON_SIZE = '72px';

/** A tile that stands for a link. The application follows it. */
export class LaunchTile extends Control {
  static {
    const text = { type: 'string', defaultValue: null };
    const uri = { type: 'kaw.ui.core.URI', defaultValue: null };
    declareClass(this, 'kaw.suite.ui.commons.LaunchTile', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: { title: text, icon: uri, link: uri },
        events: { press: { parameters: { title: 'string', link: 'kaw.ui.core.URI' } } },
      },
      renderer: LaunchTileRenderer,
    });
  }

  /**
   * Undefined until an icon source is set, and again after the icon is removed.
   */
  declare _image: Icon | Image | undefined;

  constructor(...args: Arguments<LaunchTile>) {
    super(...args);
  }

  override exit(): void {
    this._image?.destroy();
  }

  setIcon(src: string | null | undefined): this {
    if (!src) {
      // An empty source removes the icon only while the icon property is being updated; in other
      // calls it is ignored and the present icon stays.
      return this.isPropertyBeingUpdated('icon') ? this._removeIcon() : this;
    }
    this.setProperty('icon', src, true);
    const before = this._image;
    const settings = { src, width: ICON_SIZE, height: ICON_SIZE, size: ICON_SIZE };
    // The helper gets the present control and may hand the same one back, updated with the new
    // source.
    this._image = ImageHelper.getImageControl(this.getId('img'), before, this, settings);
    // The tile needs a new rendering only if the control was exchanged.
    if (this._image !== before) {
      this.invalidate();
    }
    return this;
  }

  /** That of the link for which the tile has stood before. */
  private _removeIcon(): this {
    this._image?.destroy();
    // Cleared after destroying, so that a later setIcon doesn't pass a destroyed control to the
    // helper.
    this._image = undefined;
    return this.setProperty('icon', null);
  }

  override ontap(): void {
    this.firePress({ title: this.getTitle(), link: this.getLink() });
  }

  override onkawenter(event: ControlEvent): void {
    // Stops the browser's own reaction to Enter; the key then takes the same path as a tap.
    event.preventDefault();
    this.ontap();
  }
}
export default LaunchTile;
