/*
 * Draws the editor container in place on larger devices, and on a phone swaps it for a button that
 * opens the same container in a stretched dialog. A press refreshes the title and opens the
 * dialog; its beforeOpen handler sets _bInDialog, so the next rendering gives the editor instead
 * of the button, and beforeClose clears the flag again. The dialog shows the container through a
 * proxy, so there is one instance and one editing state throughout. Button, title and dialog are
 * made on first use and added as dependents, which ties their lifetime to the container.
 */
import { Bar } from '../../../../m/Bar.ts';
import { Button } from '../../../../m/Button.ts';
import { Dialog } from '../../../../m/Dialog.ts';
import { Title } from '../../../../m/Title.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import Device from '../../../../ui/Device.ts';
import { ControlProxy } from '../ControlProxy.ts';
import getText from '../util/getText.ts';
import withTexts from '../util/withTexts.ts';
import { ImageEditorContainer } from './ImageEditorContainer.ts';
import ImageEditorContainerRenderer from './ImageEditorContainerRenderer.ts';

const ImageEditorResponsiveContainerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, container: ImageEditorResponsiveContainer): void {
    if (!Device.system.phone || container._bInDialog) {
      ImageEditorContainerRenderer.render(rm, container);
    } else {
      // Passing the container to openStart gives the div its id, by which the framework finds the
      // element when it renders the control again.
      rm.openStart('div', container).openEnd().renderControl(container._getOpenButton());
      rm.close('div');
    }
  },
};

/** On a phone it is a button, which opens the editor and its tools in a dialog of their own. */
export class ImageEditorResponsiveContainer extends ImageEditorContainer {
  static {
    declareClass(this, 'kaw.suite.ui.commons.imageeditor.ImageEditorResponsiveContainer', {
      metadata: { library: 'kaw.suite.ui.commons' },
      renderer: ImageEditorResponsiveContainerRenderer,
    });
  }

  /**
   * These fields are only declared, so no field initialiser runs after super() and resets what the
   * base constructor may have set through overridden methods.
   */
  declare _bInDialog: boolean | undefined;
  declare _openButton: Button | undefined;
  declare _title: Title | undefined;
  declare _dialog: Dialog | undefined;

  constructor(...args: Arguments<ImageEditorResponsiveContainer>) {
    super(...args);
  }

  override _onImageLoaded(): void {
    super._onImageLoaded();
    // The title is also refreshed here because another picture can be loaded while the dialog is
    // already open.
    this._refreshTitle();
  }

  _getOpenButton(): Button {
    if (!this._openButton) {
      this._openButton = withTexts(
        new Button({
          press: () => {
            this._refreshTitle();
            this._getDialog().open();
          },
        }),
        { text: 'IMGEDITOR_RESPONSIVE_OPEN' },
      );
      this.addDependent(this._openButton);
    }
    return this._openButton;
  }

  _getTitle(): Title {
    if (!this._title) {
      this._title = new Title();
      this.addDependent(this._title);
    }
    return this._title;
  }

  _refreshTitle(): void {
    const name = this.getImageEditor()?.getFileName();
    const title = getText('IMGEDITOR_DIALOG_TITLE');
    // With the name "cat.png" the text is the title, " - " and "cat.png"; with no editor or an
    // empty name it is the title alone.
    this._getTitle().setText(name ? `${title} - ${name}` : title);
  }

  _getDialog(): Dialog {
    if (!this._dialog) {
      this._dialog = this._createDialog();
      this.addDependent(this._dialog);
    }
    return this._dialog;
  }

  /** The container moves into the dialog while that is open, and then back to where it was. */
  _createDialog(): Dialog {
    const close = withTexts(
      new Button({
        icon: 'kaw-icon://decline',
        // The dialog is looked up at the press, since _dialog is not yet assigned while this
        // button is being made.
        press: () => this._getDialog().close(),
      }),
      { tooltip: 'IMGEDITOR_DIALOG_CLOSE' },
    );
    const show = (isInDialog: boolean) => {
      // The flag selects the branch in render, so each change needs a new rendering to take
      // effect.
      this._bInDialog = isInDialog;
      this.invalidate();
    };
    return new Dialog({
      stretch: true,
      verticalScrolling: false,
      customHeader: new Bar({ contentMiddle: this._getTitle(), contentRight: close }),
      content: new ControlProxy({ control: this }),
      beforeOpen: () => show(true),
      afterOpen: () => this._zoomToFit(),
      beforeClose: () => show(false),
      // its own place has been empty meanwhile
      afterClose: () => (this.getParent() as Control | null)?.invalidate(),
    });
  }
}
export default ImageEditorResponsiveContainer;
