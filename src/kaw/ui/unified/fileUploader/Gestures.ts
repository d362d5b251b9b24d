/*
 * Turns clicks on the text field, the button and the labels, as well as Enter and Space, into a
 * click on the hidden file input, which opens the system's dialog. Dropped files skip the dialog
 * and go straight into the input and on to `handlechange`. Where the same file may be chosen
 * again, the old value is emptied before the new choice. The label handlers are renewed by
 * `followLabels`, and `destroy` takes back these and the focus listeners.
 */
import type { Control } from '../../core/Control.ts';
import { Element } from '../../core/Element.ts';
import LabelEnablement from '../../core/LabelEnablement.ts';
import Device from '../../Device.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import Keys from '../../events/KeyCodeTable.ts';
import type { FileUploader } from '../FileUploader.ts';

/** The keys whose release is left to others. */
// biome-ignore format: the keys read best in rows
const PASSING_KEYS = new Set<number | undefined>([
  Keys.TAB, Keys.SHIFT, Keys.F6, Keys.ESCAPE,
  Keys.PAGE_UP, Keys.PAGE_DOWN, Keys.HOME, Keys.END,
  Keys.ARROW_LEFT, Keys.ARROW_RIGHT, Keys.ARROW_UP, Keys.ARROW_DOWN,
]);

/** Leads clicks, keys and dropped files to the hidden file input of an uploader. */
export class Gestures {
  private readonly uploader: FileUploader;
  private labels: Control[] = [];

  constructor(uploader: FileUploader) {
    this.uploader = uploader;
    uploader.oFilePath.attachBrowserEvent('click', this.openDialog, this);
    uploader.oBrowse
      .attachBrowserEvent('click', this.openDialog, this)
      .attachBrowserEvent('dragover', stop)
      .attachBrowserEvent('dragenter', stop)
      .attachBrowserEvent('drop', this.drop, this);
  }

  /** After each rendering: an uploader is rendered when it gains or loses a label. */
  followLabels(): void {
    // Released first, or a label that stays would get a second handler and open the dialog twice
    // for one click.
    this.releaseLabels();
    this.labels = LabelEnablement.getReferencingLabels(this.uploader)
      .map((id) => Element.getElementById<Control>(id))
      .filter((label) => !!label);
    for (const label of this.labels) {
      label.attachBrowserEvent('click', this.openDialog, this);
    }
  }

  click(event: ControlEvent): void {
    const { uploader } = this;
    this.makeWayForSameFile();
    uploader._parts.focusButton(Device.browser.safari);
    // Clicks on the field or the button are stopped in `openDialog` and come back as a click on
    // the input, so the event is fired for that one alone.
    if (event.target === uploader.oFileUpload) {
      uploader.fireBeforeDialogOpen();
      this.awaitDialog('addEventListener');
    }
  }

  keyDown(event: ControlEvent): void {
    this.handleKey(() => {
      if (event.which === Keys.ENTER) {
        this.openDialog(event);
      }
    });
  }

  /**
   * Space acts on release, whereas Enter acts in `keyDown`. Delete and Backspace empty the value,
   * and a key that is neither handled here nor in the passing set goes no further.
   */
  keyUp(event: ControlEvent): void {
    this.handleKey(() => {
      if (event.which === Keys.DELETE || event.which === Keys.BACKSPACE) {
        this.uploader.setValue('', true);
      } else if (event.which === Keys.SPACE) {
        this.openDialog(event);
      } else if (!PASSING_KEYS.has(event.which)) {
        stop(event);
      }
    });
  }

  /**
   * Without this, the next focus of the window would still fire `afterDialogClose` on a destroyed
   * uploader.
   */
  destroy(): void {
    this.releaseLabels();
    this.awaitDialog('removeEventListener');
  }

  private handleKey(act: () => void): void {
    const { uploader } = this;
    if (!uploader.getEnabled()) {
      return;
    }
    if (uploader.getUploadOnChange()) {
      this.makeWayForSameFile();
    }
    act();
    uploader.oBrowse._bPressedSpace = false;
  }

  private openDialog(event: ControlEvent): void {
    stop(event);
    this.uploader.oFileUpload?.click();
  }

  private drop(event: ControlEvent): void {
    const { uploader } = this;
    const input = uploader.oFileUpload;
    const files = (event.originalEvent as DragEvent | undefined)?.dataTransfer?.files;
    // Stopped before the checks, since the browser would otherwise open a file whose drop is
    // refused here.
    stop(event);
    if (!input || !files?.length || !uploader.getEnabled() || uploader.getDirectory()) {
      return;
    }
    // Two files on an uploader for one are refused as a whole; the first isn't picked out.
    if (files.length === 1 || uploader.getMultiple()) {
      this.makeWayForSameFile();
      input.files = files;
      // Assigning `files` by script raises no change event, so the handler is called directly.
      uploader.handlechange({ target: { files } });
    }
  }

  /** An input that has a file tells of no change when the same one is chosen. */
  private makeWayForSameFile(): void {
    if (this.uploader.getSameFilenameAllowed() && this.uploader.getEnabled()) {
      this.uploader.setValue('', true);
    }
  }

  /** The page gets the focus back from the system's dialog; browsers tell the window of that. */
  private awaitDialog(operation: 'addEventListener' | 'removeEventListener'): void {
    // Whichever hears the focus first removes both listeners, so one closing fires one event.
    // Opening again before that adds nothing, as the same function is registered only once per
    // target.
    const pages: EventTarget[] = [window, document.body];
    for (const page of pages) {
      page[operation]('focus', this.onDialogClosed);
    }
  }

  private readonly onDialogClosed = (): void => {
    this.awaitDialog('removeEventListener');
    this.uploader.fireAfterDialogClose();
  };

  private releaseLabels(): void {
    // `splice(0)` empties the list while handing out its labels, so a second call detaches
    // nothing. Detaching needs the same function and listener object as attaching.
    for (const label of this.labels.splice(0)) {
      label.detachBrowserEvent('click', this.openDialog, this);
    }
  }
}

export default Gestures;

function stop(event: ControlEvent): void {
  event.preventDefault();
  event.stopPropagation();
}
