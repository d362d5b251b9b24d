/**
 * The committed edits of a picture, from the newest, and at most one preview. The edits from `index` on
 * are applied; with the index behind the last, none is.
 */
import { FilterHistoryItem } from '../FilterHistoryItem.ts';
import type { HistoryItem } from '../HistoryItem.ts';
import type { ImageEditor } from '../ImageEditor.ts';
import filters from '../picture/filters.ts';
import drawEdit from './drawEdit.ts';

export class EditHistory {
  readonly _editor: ImageEditor;
  entries: HistoryItem[] = [];
  index = 0;
  preview: HistoryItem | undefined;

  constructor(editor: ImageEditor) {
    this._editor = editor;
  }

  clear(): void {
    this.entries = [];
    this.index = 0;
    this.preview = undefined;
    this._refresh();
  }

  /** Takes an edit that has been drawn. A committed one takes the place of those that were undone. */
  add(entry: HistoryItem, isPreview: boolean): void {
    if (isPreview) {
      this.preview = entry;
      this._refresh();
      return;
    }
    this.preview = undefined;
    this.entries = [entry, ...this.entries.slice(this.index)];
    this.index = 0;
    this._editor._picture.store();
    this._refresh();
    this._editor._cropFrame.fit();
    this._editor.fireHistoryChanged();
  }

  applyPreview(): void {
    if (this.preview) {
      this.add(this.preview, false);
    }
  }

  cancelPreview(): void {
    if (this.preview) {
      this.preview = undefined;
      this._editor._picture.restore();
      this._refresh();
    }
  }

  /** An older state starts from the source, a newer one from what is there. */
  jumpTo(wanted: number): void {
    const old = this.index;
    const index = Math.min(Math.max(wanted, 0), this.entries.length);
    if (index === old) {
      return;
    }
    this.cancelPreview();
    this.index = index;
    if (old < index) {
      this.redraw();
    } else {
      this._replay(old);
    }
    this._editor._cropFrame.fit();
    this._editor.fireHistoryChanged();
  }

  /** Starts from the source, and repeats all edits that are applied. */
  redraw(): void {
    if (this._editor.getLoaded()) {
      this.drawSource();
      this._replay(this.entries.length);
    }
  }

  /** Stores the source as the picture, turned as it was taken. */
  drawSource(): void {
    const { _picture: picture, _source: source } = this._editor;
    const { naturalWidth: width, naturalHeight: height } = source.image;
    picture.show(this._editor._limitCanvasSize({ width, height }, true), source.image);
    picture.store();

    if (source.orientation?.degrees) {
      picture.rotate(source.orientation.degrees, (size) => size);
      picture.store();
    }
    if (source.orientation?.isMirrored) {
      picture.flip(false, true);
      picture.store();
    }
  }

  draw(entry: HistoryItem, isSilent = false): void {
    const { _picture: picture, _shape: shape } = this._editor;
    drawEdit(entry, picture, {
      limit: (size) => this._editor._limitCanvasSize(size, isSilent),
      shape: shape.isLoaded ? shape.image : undefined,
    });
  }

  /** The filters that only the look of the canvas has, and its pixels have not. */
  getShownFilters(): FilterHistoryItem[] {
    return filters.needPixels() ? [] : this.entries.slice(this.index).filter(isFilter).reverse();
  }

  /** Repeats the edits before that position, down to the present state. */
  _replay(from: number): void {
    for (let position = from - 1; position >= this.index; position--) {
      this.draw(this.entries[position], true);
      this._editor._picture.store();
    }
    this._refresh();
  }

  /** Brings the look of the canvas up to date. */
  _refresh(): void {
    const preview = this.preview && isFilter(this.preview) ? [this.preview] : [];
    const shown = filters.needPixels() ? [] : [...this.getShownFilters(), ...preview];
    this._editor._oCanvas.style.filter = shown
      .map((entry) => `${entry.getType()}(${entry.getValue()}${entry.getUnit()})`)
      .join(' ');
    this._editor._viewport.refresh();
  }
}
export default EditHistory;

function isFilter(entry: HistoryItem): entry is FilterHistoryItem {
  return entry instanceof FilterHistoryItem;
}
