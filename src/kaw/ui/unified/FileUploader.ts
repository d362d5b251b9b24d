/*
 * Couples a visible text field and button with a hidden file input, and leaves most of the work to
 * helpers created in init. A choice enters through handlechange, which checks it and passes the
 * resulting text to setValue. That method stores it, brings the file input and the text field up
 * to date, fires the change event and may start the upload, which goes out by request or by form.
 * The file input is parked before a rendering and inserted after it, so those two steps belong
 * together.
 */
import Log from '../../base/Log.ts';
import isSafeUrl from '../../base/security/isSafeUrl.ts';
import type { Button } from '../../m/Button.ts';
import type { Input } from '../../m/Input.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Control } from '../core/Control.ts';
import ControlBehavior from '../core/ControlBehavior.ts';
import LabelEnablement from '../core/LabelEnablement.ts';
import Device from '../Device.ts';
import type { ControlEvent } from '../events/ControlEvent.ts';
import FileUploaderHelper, { type HelperVariant } from './FileUploaderHelper.ts';
import FileUploaderRenderer from './FileUploaderRenderer.ts';
import { FileField } from './fileUploader/FileField.ts';
import { FormUpload } from './fileUploader/FormUpload.ts';
import fileChecks from './fileUploader/fileChecks.ts';
import { Gestures } from './fileUploader/Gestures.ts';
import metadata from './fileUploader/metadata.ts';
import { RequestUpload } from './fileUploader/RequestUpload.ts';
import uploadLog from './fileUploader/uploadLog.ts';
import { VisibleParts } from './fileUploader/VisibleParts.ts';
import getText from './getText.ts';

/** Lets the user choose files, and sends them to a server: by a hidden form or by a request. */
export class FileUploader extends Control {
  static {
    declareClass(this, 'kaw.ui.unified.FileUploader', { metadata, renderer: FileUploaderRenderer });
  }

  declare oFileUploaderHelper: HelperVariant;
  declare oFilePath: Input;
  declare oBrowse: Button;
  declare bMobileLib: boolean;
  declare _parts: VisibleParts;
  declare _field: FileField;
  declare _gestures: Gestures;
  declare _form: FormUpload;
  declare _requests: RequestUpload;

  constructor(...args: Arguments<FileUploader>) {
    super(...args);
  }

  /** The hidden file input, from the first rendering on. */
  get oFileUpload(): HTMLInputElement | undefined {
    // The field helper exists only after init, so an earlier read gives undefined instead of
    // throwing.
    return this._field?.element;
  }

  override init(): void {
    // Without a loaded library of controls, the helper's create methods throw, and init ends
    // before the parts below exist.
    const helper = FileUploaderHelper.getHelper();
    this.oFileUploaderHelper = helper;
    this.oFilePath = helper.createTextField(this.getId('fu_input')).setParent(this, null, true);
    this.oBrowse = helper.createButton(this.getId('fu_button')).setParent(this, null, true);
    this.bMobileLib = this.oBrowse.isA('kaw.m.Button');
    this._parts = new VisibleParts(this);
    this._field = new FileField(this);
    this._gestures = new Gestures(this);
    this._form = new FormUpload(this);
    this._requests = new RequestUpload(this);
  }

  override exit(): void {
    for (const part of [this._gestures, this._form, this._field, this._parts]) {
      part?.destroy();
    }
  }

  /** The empty value also takes the chosen files back. */
  setValue(newValue: string | null | undefined, fireChange?: boolean, keepFocus?: boolean): this {
    const value: string = this.validateProperty('value', newValue);
    // Compared before the property is set, since afterwards the two would be equal.
    const isSame = value === this.getValue();
    const allowsSame = this.getSameFilenameAllowed();
    // An unchanged value ends here, without event or upload, unless the same file name is allowed.
    if (isSame && !allowsSame) {
      return this;
    }
    const uploadsNow = this.getUploadOnChange() && !!value;
    // With an upload to follow, the property is set without a rendering, so the form stays in
    // place for it.
    this.setProperty('value', value, uploadsNow);
    this._field.update();
    this._parts.showValue(keepFocus);
    if (!value) {
      this._resetForm();
    }
    // Where the same name is allowed, an empty or repeated value fires no change, though a
    // repeated one can still be uploaded. Choosing a.txt twice thus gives one event. Where it
    // isn't allowed, clearing a.txt does fire.
    if (fireChange && !(allowsSame && (!value || isSame))) {
      const files = fileChecks.hasFileObjects() ? this.oFileUpload?.files : undefined;
      this.fireChange({ id: this.getId(), newValue: value, files });
    }
    // Comes after the event, so a listener can still adjust the uploader; if it disables it,
    // upload() returns without sending.
    if (uploadsNow) {
      this.upload();
    }
    return this;
  }

  setEnabled(enabled: boolean | null | undefined): this {
    this.setProperty('enabled', enabled);
    // Both controls get the value as the property holds it, not the raw argument, which may be
    // null or undefined.
    this.oFilePath.setEnabled(this.getEnabled());
    this.oBrowse.setEnabled(this.getEnabled());
    this._field.update();
    return this;
  }

  override setTooltip(tooltip: Parameters<Control['setTooltip']>[0]): this {
    super.setTooltip(tooltip);
    this._field.update();
    return this;
  }

  /** With the flag, a request sends what `fileProcessor` makes of the files. Failures are logged. */
  upload(processFiles?: boolean): void {
    if (!this.getEnabled() || this._getSafeUrl() === undefined) {
      return;
    }
    // Where the browser offers no file objects, the form is used even if a request was asked for,
    // and `processFiles` then has no effect.
    if (this.getSendXHR() && fileChecks.hasFileObjects()) {
      this._requests.send(processFiles);
    } else {
      this._form.submit();
    }
  }

  /** Rejects with the reader's error when the first file can't be read, as after it was deleted. */
  checkFileReadable(): Promise<void> {
    // Looks at the first file only; with none chosen, the promise resolves.
    const [file] = this._field.getFiles();
    return file ? fileChecks.readFirstByte(file) : Promise.resolve();
  }

  /** Takes what the user has chosen. */
  handlechange(event: { target: { files?: ArrayLike<File> | null } | null }): void {
    if (!this.oFileUpload || !this.getEnabled()) {
      return;
    }
    // Browsers report a made-up path such as C:\fakepath\a.txt, of which a.txt remains. Without a
    // backslash lastIndexOf gives -1, so the slice starts at 0 and keeps the whole name.
    const path = this.oFileUpload.value;
    const name = path.slice(path.lastIndexOf('\\') + 1);
    // Undefined means that only the name can be checked. An empty list still counts as files and
    // goes to allowFiles.
    const files = fileChecks.hasFileObjects() ? Array.from(event.target?.files ?? []) : undefined;
    if (!(files ? fileChecks.allowFiles(this, files) : fileChecks.allowName(this, name))) {
      // The reset can't be left to setValue: if the value is already empty and the same name isn't
      // allowed, setValue returns early and the refused files would stay in the input.
      this._resetForm();
      this.setValue('', true, true);
      return;
    }
    // Several files become quoted names with spaces between, as in "a.txt" "b.txt"; a single
    // choice keeps its bare name.
    const value =
      files && this._takesSeveral() ? files.map((file) => `"${file.name}"`).join(' ') : name;
    // this browser empties the input when its dialog is cancelled
    if (value || Device.browser.chrome) {
      this.setValue(value, true);
    }
  }

  override onBeforeRendering(): void {
    // The rendering rewrites the form's content, so the file input is set aside here and put back
    // by onAfterRendering.
    this._field.park();
    if (!this.getName()) {
      Log.warning(
        'Name property is not set. It would be used instead to identify the control on the server.',
        null,
        uploadLog.COMPONENT,
      );
    }
    this._parts.update();
  }

  override onAfterRendering(): void {
    this._field.insert();
    this._gestures.followLabels();
    this._parts.resizeSoon();
    this._form.onRendered();
  }

  override onclick(event: ControlEvent): void {
    this._gestures.click(event);
  }

  override onkeydown(event: ControlEvent): void {
    this._gestures.keyDown(event);
  }

  override onkeyup(event: ControlEvent): void {
    this._gestures.keyUp(event);
  }

  override getFocusDomRef(): HTMLElement | null {
    return this.oBrowse.getFocusDomRef();
  }

  /**
   * Labels point to the button, the same control that getFocusDomRef uses for the focus.
   */
  override getIdForLabel(): string {
    return this.oBrowse.getId();
  }

  getBrowseText(): string {
    return getText('FILEUPLOAD_BROWSE');
  }

  _generateAccDescriptionText(): string {
    const required = LabelEnablement.isRequired(this) ? getText('FILEUPLOAD_REQUIRED') : '';
    // Empty facts are dropped before joining, so they leave no double spaces. The placeholder
    // stands in while there is no value.
    const facts = [required, this.getTooltip_AsString(), this.getValue() || this.getPlaceholder()];
    const usage = ControlBehavior.isAccessibilityEnabled() ? getText('FILEUPLOAD_ACC') : '';
    return [...facts.filter(Boolean), usage].join(' ');
  }

  /** None, if it could run code. */
  _getSafeUrl(): string | undefined {
    // Both ways of sending depend on this: upload() stops on undefined, and the renderer then
    // writes an empty action.
    return isSafeUrl(this.getUploadUrl()) ? this.getUploadUrl() : undefined;
  }

  _takesSeveral(): boolean {
    return this.getMultiple() || this.getDirectory();
  }

  /** The form keeps the text field's value as its default, so that is emptied by hand. */
  _resetForm(): void {
    this._form.reset();
    this._field.clear();
    const text = this.oFilePath.getFocusDomRef();
    // Before the first rendering there is no element, and the check also passes over one that
    // isn't an input.
    if (text instanceof HTMLInputElement) {
      text.value = '';
    }
  }
}

export default FileUploader;
