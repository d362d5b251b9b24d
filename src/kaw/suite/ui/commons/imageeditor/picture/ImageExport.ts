/** Hands the committed picture out, as a file or for download. */
import File from '../../../../../ui/core/util/File.ts';
import type { ImageFormat } from '../../library.ts';
import type { ImageEditor } from '../ImageEditor.ts';
import filters from './filters.ts';

const DEFAULT_NAME = 'image';

export class ImageExport {
  readonly _editor: ImageEditor;

  constructor(editor: ImageEditor) {
    this._editor = editor;
  }

  async toBlob(format?: ImageFormat, quality?: number): Promise<Blob> {
    const unedited = this._isEdited() ? undefined : await this._editor._source.blob;
    return unedited ?? this._encode(format, quality);
  }

  /** The file is what its name says: the extension is that of the type which the browser has written. */
  async save(fileName?: string, format?: ImageFormat, quality?: number): Promise<void> {
    const name = fileName || this._editor.getFileName().replace(/\.\w+$/, '') || DEFAULT_NAME;
    const unedited = this._isEdited() ? undefined : await this._editor._source.blob;
    const isWanted = unedited && (!format || typeOf(unedited) === format);
    const file = isWanted ? unedited : await this._encode(format, quality);
    const type = typeOf(file);
    File.save(file, name, type.slice(type.indexOf('/') + 1), type);
  }

  _isEdited(): boolean {
    return this._editor._aHistory.length > 0;
  }

  /** By default in the format of the source. The picture is that of the moment of the call. */
  async _encode(format: ImageFormat | undefined, quality: number | undefined): Promise<Blob> {
    const canvas = this._getFinalisedCanvas();
    const source = format ? undefined : await this._editor._source.blob;
    const type = format ?? (source && typeOf(source));
    if (type === 'image/jpeg') {
      fillBehind(canvas, 'white');
    }

    return new Promise((resolve, reject) => {
      const take = (blob: Blob | null) =>
        blob ? resolve(blob) : reject(new Error('The image could not be encoded.'));
      canvas.toBlob(take, type, quality);
    });
  }

  /** With every filter in its pixels. */
  _getFinalisedCanvas(): HTMLCanvasElement {
    const list = this._editor._history
      .getShownFilters()
      .map((entry) => ({ type: entry.getType(), value: entry.getValue() }));
    return this._editor._picture.copy((pixels) => filters.apply(pixels, list));
  }
}
export default ImageExport;

/** Photos know no transparency: around a picture that was turned a little, they would be black. */
function fillBehind(canvas: HTMLCanvasElement, colour: string): void {
  const context = canvas.getContext('2d');
  if (context) {
    context.globalCompositeOperation = 'destination-over';
    context.fillStyle = colour;
    context.fillRect(0, 0, canvas.width, canvas.height);
  }
}

/** A server may have added the character set. */
function typeOf({ type }: Blob): string {
  return type.split(';')[0];
}
