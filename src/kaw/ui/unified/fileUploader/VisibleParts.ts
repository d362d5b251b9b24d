/*
 * Keeps the text field and the button in step with the uploader's properties: texts, icon and
 * tooltip before a rendering, the value through `showValue`, and the width after the field is
 * rendered. Both controls belong to the uploader but are destroyed here. Widths are measured in
 * the DOM, so `resize` does nothing until uploader and button are rendered, and `resizeSoon` puts
 * the measuring off until the running code is done.
 */
import ControlBehavior from '../../core/ControlBehavior.ts';
import { InvisibleText } from '../../core/InvisibleText.ts';
import Geometry from '../../dom/Geometry.ts';
import type { FileUploader } from '../FileUploader.ts';

/** Looks after the text field and the button of an uploader. */
export class VisibleParts {
  private readonly uploader: FileUploader;
  private resizeTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(uploader: FileUploader) {
    const { oFilePath: field, oBrowse: button } = uploader;
    this.uploader = uploader;
    // A delegate, so that attributes and width are set again whenever the field is rendered, even
    // without the uploader.
    field.addDelegate({ onAfterRendering: () => this.onFieldRendered() });
    if (ControlBehavior.isAccessibilityEnabled()) {
      button.addAriaDescribedBy?.(uploader.getId('AccDescr'));
      field.addAriaLabelledBy(InvisibleText.getStaticId('kaw.ui.unified', 'FILEUPLOAD_FILENAME'));
    }
  }

  /** Before each rendering. */
  update(): void {
    const { uploader } = this;
    const browseText = uploader.getBrowseText();
    const button = uploader.oBrowse.setIcon(uploader.getIcon());
    if (uploader.getIconOnly()) {
      // An icon alone has no text, so the tooltip has to name the button. The uploader's own
      // tooltip, say "Add photo", is used only if the button stands without the field; otherwise
      // it is the browse text.
      button
        .setText('')
        .setTooltip((uploader.getButtonOnly() && uploader.getTooltip_AsString()) || browseText);
    } else {
      button.setText(uploader.getButtonText() || browseText).setTooltip(null);
    }
    uploader.oFilePath.setPlaceholder(uploader.getPlaceholder());
  }

  showValue(keepFocus?: boolean): void {
    this.uploader.oFilePath.setValue(this.uploader.getValue());
    if (!keepFocus) {
      this.focusButton();
    }
  }

  /** Unless `always`, the focus isn't taken from other controls. */
  focusButton(always?: boolean): void {
    const { uploader } = this;
    // A button that isn't rendered can't take the focus. By default the focus moves only if it is
    // already somewhere inside the uploader.
    if (
      uploader.oBrowse.getDomRef() &&
      (always || uploader.getDomRef()?.contains(document.activeElement))
    ) {
      uploader.oBrowse.focus();
    }
  }

  resizeSoon(): void {
    // Several calls in a row end in one measurement, as each cancels the timer before it.
    clearTimeout(this.resizeTimer);
    this.resizeTimer = setTimeout(() => this.resize(), 0);
  }

  destroy(): void {
    // A timer left running would measure controls that are already destroyed.
    clearTimeout(this.resizeTimer);
    this.uploader.oFilePath.destroy();
    this.uploader.oBrowse.destroy();
  }

  /** The field is no stop of the Tab key, and announces each new name. It may be rendered on its own. */
  private onFieldRendered(): void {
    const { oFilePath: field, bMobileLib } = this.uploader;
    const input = field.getFocusDomRef();
    (bMobileLib ? input : field.getDomRef())?.setAttribute('tabindex', '-1');
    input?.removeAttribute('role');
    input?.setAttribute('aria-live', 'polite');
    this.resize();
  }

  /** The field gets what the button leaves of the uploader's width. */
  private resize(): void {
    const { uploader } = this;
    const root = uploader.getDomRef();
    const button = uploader.oBrowse.getDomRef();
    if (!uploader.getWidth() || !root || !button) {
      return;
    }
    const total = Geometry.boxOf(root).width;
    const taken = Geometry.boxOf(button).width;
    // A button that isn't displayed measures 0, and one as wide as the uploader leaves nothing;
    // both keep the field as it is. With a total of 300 and a button of 82.5, the field gets
    // 217px: rounding down keeps the two from exceeding the width.
    if (taken > 0 && total > taken) {
      uploader.oFileUploaderHelper.setTextFieldContent(
        uploader.oFilePath,
        `${Math.floor(total - taken)}px`,
      );
    }
  }
}

export default VisibleParts;
