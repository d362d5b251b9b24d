/*
 * Handles the one file that can accompany a new note, from the choice through the upload to its
 * removal. The controls are made once, and a single state decides which of them can be seen or
 * used. Choosing a file moves the state from none to uploading, and the server's answer moves it
 * on to uploaded or back to none. Each change goes through show(), which also has the feeder
 * update its add button and draw itself again. The application learns of the steps by events that
 * the feeder fires.
 */
import isSafeUrl from '../../../../base/security/isSafeUrl.ts';
import isLoginPage from '../../../../base/util/isLoginPage.ts';
import { Button } from '../../../../m/Button.ts';
import { Label } from '../../../../m/Label.ts';
import { Link } from '../../../../m/Link.ts';
import MessageToast from '../../../../m/MessageToast.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import { FileUploader } from '../../../../ui/unified/FileUploader.ts';
import type { NoteTakerFeeder } from '../NoteTakerFeeder.ts';
import getText from '../util/getText.ts';
import withTexts from '../util/withTexts.ts';

type State = 'none' | 'uploading' | 'uploaded';

/** The file that goes with a new note. It is uploaded as soon as the user has chosen it. */
export class Attachment {
  readonly uploader: FileUploader;
  /** Lets the user choose a file, where there is an address to upload it to. */
  readonly button: Button;
  readonly loadingLabel: Label;
  readonly deleteButton: Button;
  readonly link: Link;
  private readonly feeder: NoteTakerFeeder;
  /**
   * Changed by show() alone, so that the controls can't disagree with it.
   */
  private state: State = 'none';

  constructor(feeder: NoteTakerFeeder) {
    this.feeder = feeder;
    this.uploader = new FileUploader(feeder.getId('uploader'), {
      uploadOnChange: true,
      sendXHR: true,
      buttonOnly: true,
      change: (event) => this.onChosen(event.getParameter('newValue')),
      uploadComplete: (event) =>
        this.onUploaded(event.getParameter('response'), event.getParameter('status')),
    }).addStyleClass('kawSuiteUiCommonsNtfUploader');
    this.button = withTexts(
      new Button(feeder.getId('attach-button'), {
        icon: 'kaw-icon://attachment',
        type: 'Transparent',
        visible: false,
        // The visible button stands in for the uploader's own: it passes the click on to the file
        // input. While that doesn't exist yet, a press does nothing.
        press: () => this.uploader.oFileUpload?.click(),
      }),
      { tooltip: 'NOTETAKER_BUTTON_ATTACH_TOOLTIP' },
    );
    this.loadingLabel = withTexts(new Label(feeder.getId('attachment-loading')), {
      text: 'NOTETAKERFEEDER_ATTACHMENT_LOADING',
    });
    this.deleteButton = withTexts(
      new Button(feeder.getId('attachment-delete'), {
        icon: 'kaw-icon://decline',
        type: 'Transparent',
        press: () => this.remove(),
      }),
      { tooltip: 'NOTETAKERFEEDER_BUTTON_ATTACHMENT_DELETE_TOOLTIP' },
    );
    this.link = new Link(feeder.getId('attachment-link'), {
      target: '_blank',
      // The name is read at the press, not when the link is made, so it is that of the current
      // file.
      press: () => feeder.fireAttachmentClick({ filename: this.getFilename() }),
    });
    // Has to come last, as show() uses the controls made above. It also calls the feeder while
    // this constructor still runs, so the feeder must cope with not having its attachment yet.
    this.show('none');
  }

  getControls(): Control[] {
    return [this.uploader, this.button, this.loadingLabel, this.deleteButton, this.link];
  }

  getFilename(): string {
    return this.uploader.getValue();
  }

  /**
   * True during the upload as well; isUploading() tells the two apart.
   */
  exists(): boolean {
    return this.state !== 'none';
  }

  isUploading(): boolean {
    return this.state === 'uploading';
  }

  setUploadUrl(url: string): void {
    this.uploader.setUploadUrl(url);
    // The button stays hidden for an empty address and for one that isSafeUrl refuses.
    this.button.setVisible(!!url && isSafeUrl(url));
  }

  /** Makes room for the next file. */
  clear(): void {
    this.uploader.setValue('', false, true);
    this.link.setText('').setHref('');
    this.show('none');
  }

  private onChosen(filename: string): void {
    // An empty name means that no file was chosen, and the state stays as it is.
    if (filename) {
      this.link.setText(filename);
      this.show('uploading');
      // Fired after show(), so a handler already finds the attachment uploading.
      this.feeder.fireAttachmentSelect({ filename });
    }
  }

  /** A note must not name a file that the server doesn't have. */
  private onUploaded(response: string, status: number): void {
    // A login page counts as a failure even with status 200: the server then answered with the
    // page instead of taking the file. Of the plain statuses, 204 passes, while 199 and 302 fail.
    const hasFailed = status < 200 || status >= 300 || isLoginPage(response);
    if (hasFailed) {
      this.clear();
      // clear() has already set the state back, so the user can choose a file again at once.
      MessageToast.show(getText('NOTETAKERFEEDER_ATTACHMENT_FAILED'));
    } else if (this.isUploading()) {
      // If clear() was called during the upload, the state is none by now, and a late answer must
      // not bring the file back.
      this.show('uploaded');
    }
    // Fired after a failure too, with whatever the server sent; a handler can't take the event as
    // a sign of success.
    this.feeder.fireAttachmentUploadComplete({ response });
  }

  private remove(): void {
    // Read before clear(), which empties the uploader from which the name comes.
    const filename = this.getFilename();
    this.clear();
    // while it shows as disabled it takes no focus
    this.button.rerender();
    this.button.focus();
    this.feeder.fireAttachmentDelete({ filename });
  }

  private show(state: State): void {
    // The button is enabled just in this state, which keeps a note to one file. During the upload
    // the delete button is hidden too; it appears once the file is uploaded.
    const isFree = state === 'none';
    this.state = state;
    this.button.setEnabled(isFree).toggleStyleClass('kawSuiteUiCommonsNtAttachIcon', isFree);
    this.button.toggleStyleClass('kawSuiteUiCommonsNtDsblAttachIcon', !isFree);
    this.loadingLabel.setVisible(state === 'uploading');
    this.deleteButton.setVisible(state === 'uploaded');
    // The new state is already set here, so the feeder gets current answers from exists() and
    // isUploading().
    this.feeder._updateAddButton();
    this.feeder.invalidate();
  }
}

export default Attachment;
