import deepEqual from '../../../base/util/deepEqual.ts';
import StaticArea from '../../core/StaticArea.ts';
import type { FileUploader } from '../FileUploader.ts';
import fileChecks from './fileChecks.ts';
import formFields from './formFields.ts';
import uploadLog from './uploadLog.ts';

/**
 * Uploads by the form of an uploader, into a hidden frame that takes the answer. The operations of the
 * form are called through its class, since a parameter named "submit" or "reset" would hide them.
 */
export class FormUpload {
  private readonly uploader: FileUploader;
  private frame: HTMLIFrameElement | undefined;
  /** What the form in the document was made from. */
  private rendered: unknown;
  private isUploading = false;
  private submitsAfterRendering = false;

  constructor(uploader: FileUploader) {
    this.uploader = uploader;
  }

  /** A form that is behind the uploader's properties is sent after its next rendering. */
  submit(): void {
    const form = this.getForm();
    if (!form) {
      return;
    }
    if (!deepEqual(this.rendered, this.describeForm())) {
      this.submitsAfterRendering = true;
      this.uploader.invalidate();
      return;
    }
    try {
      this.send(form);
      this.resetValue();
    } catch (error) {
      uploadLog.failed(error);
    }
  }

  onRendered(): void {
    this.frame ??= this.createFrame();
    this.rendered = this.describeForm();
    if (this.submitsAfterRendering) {
      this.submitsAfterRendering = false;
      this.submit();
    }
  }

  reset(): void {
    const form = this.getForm();
    if (form) {
      HTMLFormElement.prototype.reset.call(form);
    }
    this.uploader.getDomRef('fu_data')?.setAttribute('value', this.uploader.getAdditionalData());
  }

  destroy(): void {
    this.frame?.removeEventListener('load', this.onLoad);
    this.frame?.remove();
    this.frame = undefined;
  }

  private getForm(): HTMLFormElement | undefined {
    const form = this.uploader.getDomRef('fu_form');
    return form instanceof HTMLFormElement ? form : undefined;
  }

  private describeForm(): unknown {
    const { uploader } = this;
    return [
      uploader.getUploadUrl(),
      uploader.getHttpRequestMethod(),
      formFields.getFileFieldName(uploader),
      formFields.getHidden(uploader),
    ];
  }

  /** Forms know no PUT: they would send a GET without the files. */
  private send(form: HTMLFormElement): void {
    if (this.uploader.getHttpRequestMethod() === 'PUT' && fileChecks.hasFileObjects()) {
      this.uploader._requests.send();
    } else {
      HTMLFormElement.prototype.submit.call(form);
      this.isUploading = true;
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
    frame.id = this.uploader.getId('frame');
    frame.name = frame.id;
    frame.setAttribute('sandbox', 'allow-same-origin');
    frame.style.display = 'none';
    StaticArea.getDomRef().append(frame);
    // only now, since the empty page that it starts with is no answer
    frame.addEventListener('load', this.onLoad);
    return frame;
  }

  private readonly onLoad = (): void => {
    if (this.isUploading) {
      // a handler may start the next upload
      this.isUploading = false;
      uploadLog.done(this.uploader.getUploadUrl());
      this.uploader.fireUploadComplete({ response: this.readResponse() });
    }
  };

  /** The page of another origin is closed to us. */
  private readResponse(): string | undefined {
    try {
      return this.frame?.contentDocument?.body.innerHTML;
    } catch {
      return undefined;
    }
  }
}

export default FormUpload;
