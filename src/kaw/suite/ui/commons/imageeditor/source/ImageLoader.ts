/**
 * Loads one image after the other. Only the latest request is answered: what arrives for an earlier
 * one is dropped.
 */
export interface LoadListener {
  onload(image: HTMLImageElement): void;
  onerror(): void;
}

export class ImageLoader {
  readonly _listener: LoadListener;
  image = new Image();
  _objectUrl: string | undefined;

  constructor(listener: LoadListener) {
    this._listener = listener;
  }

  load(source: string | Blob): void {
    this.stop();
    if (typeof source !== 'string') {
      this._objectUrl = URL.createObjectURL(source);
    }
    const image = new Image();
    // the pixels of an image that another server doesn't share can't be read
    image.crossOrigin = 'anonymous';
    image.onload = () => this._listener.onload(image);
    image.onerror = () => this._listener.onerror();
    image.src = this._objectUrl ?? (source as string);
    this.image = image;
  }

  /** Forgets the image. */
  stop(): void {
    Object.assign(this.image, { onload: null, onerror: null });
    this.image.removeAttribute('src');
    this.image = new Image();
    if (this._objectUrl) {
      URL.revokeObjectURL(this._objectUrl);
      this._objectUrl = undefined;
    }
  }
}
export default ImageLoader;
