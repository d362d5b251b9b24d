import StaticArea from '../../core/StaticArea.ts';
import type { FileUploader } from '../FileUploader.ts';
import fileChecks from './fileChecks.ts';
import uploadLog from './uploadLog.ts';

/** Where a service answers without a page, its frame never tells, and goes after so many others. */
const MOST_FRAMES = 20;

/**
 * Uploads by the form of an uploader, into a hidden frame that takes the answer. The operations of the
 * form are called through its class, since a parameter named "submit" or "reset" would hide them.
 */
export class FormUpload {
  private readonly uploader: FileUploader;
  /**
   * The addresses of those under way, the oldest first. Each has a frame of its own: another one there would
   * break it off, and the browser's "back" would lead to the former answer.
   */
  private readonly uploads = new Map<HTMLIFrameElement, string>();
  private nextFrame: HTMLIFrameElement | undefined;
  private frameCount = 0;

  constructor(uploader: FileUploader) {
    this.uploader = uploader;
  }

  /** With the properties of now: later the page may have gone on to another record, or closed the dialog. */
  submit(): void {
    if (this.getForm()) {
      this.uploader.rerender();
    }
    try {
      this.send(this.getForm());
      this.resetValue();
    } catch (error) {
      uploadLog.failed(error);
    }
  }

  onRendered(): void {
    this.nextFrame ??= this.createFrame();
  }

  reset(): void {
    const form = this.getForm();
    if (form) {
      HTMLFormElement.prototype.reset.call(form);
    }
    this.uploader.getDomRef('fu_data')?.setAttribute('value', this.uploader.getAdditionalData());
  }

  /** What is under way keeps its frame until it has arrived. */
  destroy(): void {
    this.nextFrame?.remove();
  }

  private getForm(): HTMLFormElement | undefined {
    const form = this.uploader.getDomRef('fu_form');
    return form instanceof HTMLFormElement ? form : undefined;
  }

  /**
   * Forms know no PUT: they would send a GET without the files. And there is none while the uploader is out of
   * view, as in a tab that its user has left before pressing "Save".
   */
  private send(form: HTMLFormElement | undefined): void {
    const isPut = this.uploader.getHttpRequestMethod() === 'PUT';
    if ((!form || isPut) && fileChecks.hasFileObjects()) {
      this.uploader._requests.send();
    } else if (form) {
      const frame = this.nextFrame ?? this.createFrame();
      HTMLFormElement.prototype.setAttribute.call(form, 'target', frame.name);
      HTMLFormElement.prototype.submit.call(form);
      this.uploads.set(frame, this.uploader.getUploadUrl());
      // made before it is needed: the empty page that it starts with may take a moment, and is no answer
      this.nextFrame = this.createFrame();
      if (this.uploads.size > MOST_FRAMES) {
        const [oldest] = this.uploads.keys();
        this.remove(oldest);
      }
    }
  }

  /** A name that is uploaded as soon as it is chosen stays, or nobody would see it; unless it may come again. */
  private resetValue(): void {
    const { uploader } = this;
    if (!uploader.getUploadOnChange() || uploader.getSameFilenameAllowed()) {
      uploader.setValue('', true);
    }
  }

  /** The answer can be read, but no script in it runs: behind the page's own server it would have all its rights. */
  private createFrame(): HTMLIFrameElement {
    const frame = document.createElement('iframe');
    // a dialog that is opened again has the ids of the former one, whose upload may still be on its way
    do {
      frame.id = this.uploader.getId(`frame${this.frameCount++ || ''}`);
    } while (document.getElementById(frame.id));
    frame.name = frame.id;
    frame.setAttribute('sandbox', 'allow-same-origin');
    frame.style.display = 'none';
    StaticArea.getDomRef().append(frame);
    frame.addEventListener('load', this.onLoad);
    return frame;
  }

  private readonly onLoad = ({ currentTarget }: Event): void => {
    const frame = currentTarget as HTMLIFrameElement;
    const url = this.uploads.get(frame);
    if (url !== undefined) {
      const response = this.readResponse(frame);
      this.remove(frame);
      uploadLog.done(url);
      this.uploader.fireUploadComplete({ response });
    }
  };

  private remove(frame: HTMLIFrameElement): void {
    this.uploads.delete(frame);
    frame.remove();
  }

  /** The page of another origin is closed to us. */
  private readResponse(frame: HTMLIFrameElement): string | undefined {
    try {
      return frame.contentDocument?.body.innerHTML;
    } catch {
      return undefined;
    }
  }
}

export default FormUpload;
