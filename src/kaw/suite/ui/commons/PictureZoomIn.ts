/*
 * Shows a small image and a text, both kept in hidden aggregations that the setters hold in step
 * with the public properties. A tap or the select event opens a dialog with a second image of the
 * same source. The dialog exists from the press until it has closed, and its aggregation doubles
 * as the mark that one is there. A style class on the control stands for loading: a new source
 * sets it, and the end of loading takes it off.
 */
import { Button } from '../../../m/Button.ts';
import { Dialog } from '../../../m/Dialog.ts';
import { Image } from '../../../m/Image.ts';
import { Text } from '../../../m/Text.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import './library.ts';
import PictureZoomInRenderer from './PictureZoomInRenderer.ts';
import withTexts from './util/withTexts.ts';

const LOADING = 'kawSuiteUiCommonsPictureZoomInLoading';

/** A small picture with its description. A press shows it as large as the screen allows. */
export class PictureZoomIn extends Control {
  static {
    const hidden = { multiple: false, visibility: 'hidden' } as const;
    declareClass(this, 'kaw.suite.ui.commons.PictureZoomIn', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          imageSrc: { type: 'kaw.ui.core.URI', defaultValue: null },
          description: { type: 'string', defaultValue: '' },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '10rem' },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
        },
        aggregations: {
          /** Shown until the picture has been loaded. */
          busyIndicator: { type: 'kaw.ui.core.Control', multiple: false },
          _image: { type: 'kaw.m.Image', ...hidden },
          _description: { type: 'kaw.m.Text', ...hidden },
          _dialog: { type: 'kaw.m.Dialog', ...hidden },
        },
      },
      renderer: PictureZoomInRenderer,
    });
  }

  constructor(...args: Arguments<PictureZoomIn>) {
    super(...args);
  }

  override init(): void {
    // A failed load ends the waiting too; otherwise a broken address would leave the loading class
    // on for good.
    const stopLoading = () => this.removeStyleClass(LOADING);
    const image = new Image(this.getId('image'), {
      width: this.getWidth(),
      load: stopLoading,
      error: stopLoading,
    });
    this.setAggregation('_image', image, true);
    this.setAggregation('_description', new Text(this.getId('description')), true);
  }

  setImageSrc(src: string | null | undefined): this {
    // Read before the property changes, since the last line compares the old source with the new
    // one. An empty source takes the loading class off, because no load or error event would come
    // to do it.
    const before = this.getImageSrc();
    this.getAggregation('_image')?.setSrc(src);
    this.setProperty('imageSrc', src);
    // the same picture is not loaded again
    return src === before ? this : this.toggleStyleClass(LOADING, !!src);
  }

  setDescription(description: string | null | undefined): this {
    this.setProperty('description', description);
    // The text and the alternative text come from the getter, so they show what the property holds
    // after the change and not the raw argument.
    this.getAggregation('_description')?.setText(this.getDescription());
    this.getAggregation('_image')?.setAlt(this.getDescription());
    return this;
  }

  setWidth(width: string | null | undefined): this {
    this.setProperty('width', width).getAggregation('_image')?.setWidth(this.getWidth());
    return this;
  }

  setHeight(height: string | null | undefined): this {
    this.setProperty('height', height).getAggregation('_image')?.setHeight(this.getHeight());
    return this;
  }

  override ontap(): void {
    this._zoomIn();
  }

  override onkawselect(event: ControlEvent): void {
    // Stops the browser's own answer to the event before the dialog opens.
    event.preventDefault();
    this._zoomIn();
  }

  _zoomIn(): void {
    const src = this.getImageSrc();
    // With no source there is nothing to enlarge. A dialog that is still there blocks a second
    // one, which would also carry the same id.
    if (!src || this.getAggregation('_dialog')) {
      return;
    }
    const image = new Image().setSrc(src).setAlt(this.getDescription());
    // The type is written out because the press handler refers to the constant inside its own
    // initializer. The handler runs only after the assignment, so it finds the dialog.
    const dialog: Dialog = new Dialog(this.getId('dialog'), {
      content: image.addStyleClass('kawSuiteUiCommonsPictureZoomInLarge'),
      endButton: withTexts(new Button({ press: () => dialog.close() }), {
        text: 'PICTUREZOOMIN_CLOSE',
      }),
      // Clearing the aggregation lets the next press pass the check at the top of the method.
      afterClose: () => this.destroyAggregation('_dialog', true),
    }).setTitle(this.getDescription());
    this.setAggregation('_dialog', dialog, true);
    dialog.open();
  }
}
export default PictureZoomIn;
