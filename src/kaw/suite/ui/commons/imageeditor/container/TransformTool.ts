/** Gives the picture another size, turns it or mirrors it. All of that is a preview until it is applied. */
import type { ImageEditorContainer } from '../ImageEditorContainer.ts';
import type { FlipEntry, TransformType } from './viewData.ts';
import viewData from './viewData.ts';

export class TransformTool {
  readonly _container: ImageEditorContainer;

  constructor(container: ImageEditorContainer) {
    this._container = container;
  }

  /**
   * Starts the chosen type afresh: its values go back to those of an unchanged picture and a
   * pending preview is dropped.
   */
  setType(key: TransformType): void {
    const { _model: model, _panel: panel } = this._container;
    const editor = this._container.getImageEditor();
    if (key === 'Resize') {
      this._container._refreshImageSize();
      panel.lists.select('/transform/resizes', viewData.IMAGE_SIZE);
    } else if (key === 'Rotate') {
      model.setProperty('/transform/rotate', 0);
    } else {
      this._resetFlips();
    }
    model.setProperty('/transform/selectedTypeKey', key);
    this._container._resetValueStates();
    // Both calls are optional because the container may have no image editor yet. Only resizing
    // has a mode of its own in the editor, so turning and mirroring use 'Default'.
    editor?._cancelPreview();
    editor?.setMode(key === 'Resize' ? 'Resize' : 'Default');
  }

  reset(): void {
    // Choosing the current type again does all of the resetting.
    this.setType(this._container._model.getProperty('/transform/selectedTypeKey'));
  }

  apply(): void {
    this._container._model.setProperty('/transform/rotate', 0);
    this._resetFlips();
    this._container._refreshImageSize();
  }

  showSize(width: number, height: number): void {
    // Only the shown numbers are rounded. Three quarters of 333 pixels show as 250, but setSize()
    // gives the editor 249.75.
    this._container._model.setProperty('/transform/width', Math.round(width));
    this._container._model.setProperty('/transform/height', Math.round(height));
  }

  /** In pixels, or as factors of the present size. */
  setSize(width: number, height: number, isRelative?: boolean): void {
    const editor = this._container._editor;
    // Factors refer to the picture, not to its preview. For 800 x 600, a factor of 0.5 gives 400 x
    // 300 however often it is chosen.
    const size = isRelative
      ? { width: width * editor.getWidth(), height: height * editor.getHeight() }
      : { width, height };
    this.showSize(size.width, size.height);
    // A preview that has this size already isn't requested again.
    if (editor.getPreviewWidth() !== size.width || editor.getPreviewHeight() !== size.height) {
      editor.setSize(size.width, size.height, true);
    }
  }

  /** The editor may change the other side too. */
  setSide(side: 'width' | 'height', value: number): void {
    const editor = this._container._editor;
    if (side === 'width') {
      editor.setWidth(value, true);
    } else {
      editor.setHeight(value, true);
    }
    // Read back from the preview, so that the fields show both sides as the editor has set them.
    this.showSize(editor.getPreviewWidth(), editor.getPreviewHeight());
  }

  rotate(degrees: number): void {
    const editor = this._container._editor;
    // Zero degrees is the picture as it is, so the preview is removed instead of turned.
    if (degrees) {
      editor.rotate(degrees, true);
    } else {
      editor.cancelPreview();
    }
  }

  /** The entries work as buttons: none stays selected, and a second press undoes the first. */
  flip(entry: FlipEntry): void {
    const { _model: model, _panel: panel } = this._container;
    const editor = this._container._editor;
    const { flipVertical, flipHorizontal } = model.getProperty('/transform');
    // For booleans, !== switches a direction if the entry has it and keeps it otherwise. If the
    // picture is mirrored horizontally and the entry has both directions, the result is vertical
    // only.
    const vertical = flipVertical !== entry.flipVertical;
    const horizontal = flipHorizontal !== entry.flipHorizontal;

    panel.lists.select('/transform/flips');
    model.setProperty('/transform/flipVertical', vertical);
    model.setProperty('/transform/flipHorizontal', horizontal);
    // With neither direction left, the picture is back to how it was before the preview.
    if (vertical || horizontal) {
      editor.flip(vertical, horizontal, true);
    } else {
      editor.cancelPreview();
    }
  }

  _resetFlips(): void {
    this._container._model.setProperty('/transform/flipVertical', false);
    this._container._model.setProperty('/transform/flipHorizontal', false);
  }
}
export default TransformTool;
