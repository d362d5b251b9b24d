import StaticArea from '../../core/StaticArea.ts';
import type { FileUploader } from '../FileUploader.ts';
import getText from '../getText.ts';
import fileChecks from './fileChecks.ts';
import formFields from './formFields.ts';

/**
 * The hidden file input of an uploader. Only the user can fill it, so the one element is kept for life:
 * it waits in the static area while the uploader is rendered.
 */
export class FileField {
  element: HTMLInputElement | undefined;
  private readonly uploader: FileUploader;

  constructor(uploader: FileUploader) {
    this.uploader = uploader;
  }

  getFiles(): File[] {
    return fileChecks.hasFileObjects() ? Array.from(this.element?.files ?? []) : [];
  }

  park(): void {
    if (this.element) {
      StaticArea.getDomRef().append(this.element);
    }
  }

  insert(): void {
    this.element ??= this.create();
    this.update();
    this.uploader.getDomRef()?.querySelector('.kawUiFupInputMask')?.prepend(this.element);
  }

  /** Has the element follow the uploader's properties. */
  update(): void {
    const { uploader, element } = this;
    if (!element) {
      return;
    }
    const attributes = {
      name: formFields.getFileFieldName(uploader),
      title:
        uploader.getTooltip_AsString() ||
        uploader.getValue() ||
        getText('FILEUPLOAD_NO_FILE_CHOSEN'),
      disabled: !uploader.getEnabled() && 'disabled',
      webkitdirectory: uploader.getDirectory() && 'webkitdirectory',
      multiple: uploader.getMultiple() && 'multiple',
      accept: fileChecks.hasFileObjects() && this.getAcceptedTypes(),
    };
    for (const [name, value] of Object.entries(attributes)) {
      if (value) {
        element.setAttribute(name, value);
      } else {
        element.removeAttribute(name);
      }
    }
  }

  /** Also outside the form, where the input is while the uploader is hidden. */
  clear(): void {
    if (this.element) {
      this.element.value = '';
    }
  }

  destroy(): void {
    this.clear();
    this.element?.removeEventListener('change', this.onChange);
    this.element?.remove();
    this.element = undefined;
  }

  private create(): HTMLInputElement {
    const input = document.createElement('input');
    Object.assign(input, { type: 'file', id: this.uploader.getId('fu'), tabIndex: -1, size: 1 });
    input.setAttribute('aria-hidden', 'true');
    input.addEventListener('change', this.onChange);
    return input;
  }

  private readonly onChange = (): void =>
    this.uploader.handlechange({ target: this.element ?? null });

  private getAcceptedTypes(): string {
    const extensions = (this.uploader.getFileType() ?? []).map((type) => `.${type}`);
    return [...extensions, ...(this.uploader.getMimeType() ?? [])].join();
  }
}

export default FileField;
