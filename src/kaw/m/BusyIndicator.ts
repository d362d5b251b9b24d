/*
 * Shows moving dots or a custom icon, with an optional label. Just before each rendering the inner
 * image and label are brought in line with the properties, and the renderer then draws what the
 * two fields hold.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { Icon } from '../ui/core/Icon.ts';
import BusyIndicatorRenderer from './BusyIndicatorRenderer.ts';
import type { Image } from './Image.ts';
import ImageHelper from './ImageHelper.ts';
import { Label } from './Label.ts';

/** Shows that something is being loaded. */
export class BusyIndicator extends Control {
  static {
    declareClass(this, 'kaw.m.BusyIndicator', {
      metadata: {
        library: 'kaw.m',
        properties: {
          text: { type: 'string', group: 'Data', defaultValue: '' },
          size: { type: 'kaw.ui.core.CSSSize', defaultValue: '1rem' },
          /** Shown instead of the moving dots. */
          customIcon: { type: 'kaw.ui.core.URI', defaultValue: '' },
        },
        associations: {
          ariaLabelledBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaLabelledBy',
          },
        },
      },
      renderer: BusyIndicatorRenderer,
    });
  }

  constructor(...args: Arguments<BusyIndicator>) {
    super(...args);
  }

  declare _iconImage: Icon | Image | undefined;
  declare _busyLabel: Label | undefined;

  override onBeforeRendering(): void {
    const src = this.getCustomIcon();
    // An emptied customIcon leaves the old image in its field, where a later icon can take it up
    // again; the renderer goes by the property.
    if (src) {
      const settings = { src, decorative: true };
      this._iconImage = ImageHelper.getImageControl(
        this.getId('icon'),
        this._iconImage,
        this,
        settings,
        ['kawMBsyIndIcon'],
      );
    }
    if (this.getText()) {
      // The label is created once and reused. The last argument of setParent suppresses an
      // invalidation, which would be wrong while a rendering is under way.
      this._busyLabel ??= new Label(this.getId('label'), { textAlign: 'Center' }).setParent(
        this,
        null,
        true,
      );
      this._busyLabel.setText(this.getText());
    } else {
      this._busyLabel?.destroy();
      // Cleared so that the renderer draws no destroyed label and a later text creates a new one.
      this._busyLabel = undefined;
    }
  }

  /**
   * Neither control is in an aggregation declared here, so both are destroyed by hand.
   */
  override exit(): void {
    this._iconImage?.destroy();
    this._busyLabel?.destroy();
  }
}

export default BusyIndicator;
