/** The shape of the user's own that an editor can crop to, with its silhouettes. */
import Device from '../../../../../ui/Device.ts';
import type { Size } from '../picture/canvasSize.ts';
import { ImageLoader, type LoadListener } from './ImageLoader.ts';
import svgDataUrl from './svgDataUrl.ts';

export interface Silhouettes {
  /** URLs of images; empty without a shape. */
  black: string;
  white: string;
}

const SVG_URL = 'data:image/svg+xml;base64,';
const NO_SILHOUETTES: Silhouettes = { black: '', white: '' };

export class CustomShape {
  readonly _listener: LoadListener;
  readonly _loader: ImageLoader;
  /**
   * The latest request. After waiting for a file, `_loadSvg` compares with it to learn whether its
   * result is still wanted.
   */
  _source: string | Blob | undefined;
  isLoaded = false;
  /**
   * Loading alone leaves these empty; they are filled by `drawSilhouettes`, which needs the loaded
   * image.
   */
  silhouettes = NO_SILHOUETTES;

  constructor(listener: LoadListener) {
    this._listener = listener;
    this._loader = new ImageLoader({
      onload: (image) => {
        // Set before the listener is told, so that an edit drawn from there already finds the
        // shape.
        this.isLoaded = true;
        listener.onload(image);
      },
      onerror: () => listener.onerror(),
    });
  }

  get image(): HTMLImageElement {
    return this._loader.image;
  }

  clear(): void {
    this._loader.stop();
    this._source = undefined;
    this.isLoaded = false;
    this.silhouettes = NO_SILHOUETTES;
  }

  load(source: string | Blob): void {
    this.clear();
    this._source = source;

    if (source instanceof File && source.type === 'image/svg+xml') {
      void this._loadSvg(source);
    } else if (Device.browser.mozilla && typeof source === 'string' && source.startsWith(SVG_URL)) {
      this._loader.load(svgDataUrl(decode(source.slice(SVG_URL.length))));
    } else {
      this._loader.load(source);
    }
  }

  async _loadSvg(file: File): Promise<void> {
    try {
      const text = await file.text();
      // Another `load` or a `clear` during the reading has changed the source, and the late text
      // is dropped.
      if (this._source === file) {
        this._loader.load(svgDataUrl(text));
      }
    } catch {
      if (this._source === file) {
        this._listener.onerror();
      }
    }
  }

  /** Draws the silhouettes as large as fits into the picture, by the longer side of the shape. */
  drawSilhouettes(picture: Size): void {
    const { naturalWidth, naturalHeight } = this.image;
    // A shape of 200 by 100 in a picture of 400 by 300 gets the factor 2, and so a canvas of 400
    // by 200.
    const factor =
      naturalWidth >= naturalHeight ? picture.width / naturalWidth : picture.height / naturalHeight;
    const canvas = document.createElement('canvas');
    canvas.width = naturalWidth * factor;
    canvas.height = naturalHeight * factor;
    const context = canvas.getContext('2d');
    // Canvas sides are whole numbers, so a very thin shape can come to 0. The silhouettes then
    // stay as they were.
    if (!context || !canvas.width || !canvas.height) {
      return;
    }
    context.drawImage(this.image, 0, 0, canvas.width, canvas.height);
    // From here on a fill replaces the colour but keeps the transparency of what is there. White
    // can therefore follow black on the same canvas, as long as each URL is taken before the next
    // fill.
    context.globalCompositeOperation = 'source-in';

    const [black, white] = ['black', 'white'].map((color) => {
      context.fillStyle = color;
      context.fillRect(0, 0, canvas.width, canvas.height);
      return canvas.toDataURL();
    });
    this.silhouettes = { black, white };
  }
}
export default CustomShape;

function decode(base64: string): string {
  // `atob` gives one character for each byte, so a letter such as é arrives as two; decoding the
  // bytes as UTF-8 joins them again.
  return new TextDecoder().decode(Uint8Array.from(atob(base64), (char) => char.charCodeAt(0)));
}
