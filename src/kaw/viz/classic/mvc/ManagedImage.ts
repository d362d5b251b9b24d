/** An image that has been loaded, as drawing code needs it. */
export class ManagedImage {
  private readonly _image: HTMLImageElement;

  constructor(image: HTMLImageElement) {
    this._image = image;
  }

  getBitmap(): HTMLImageElement {
    return this._image;
  }

  width(): number;
  width(value: number): this;
  width(value?: number): number | this {
    return this._length('width', value);
  }

  height(): number;
  height(value: number): this;
  height(value?: number): number | this {
    return this._length('height', value);
  }

  /**
   * The file's own size, which stays as it is when `width` or `height` is set.
   */
  intrinsicWidth(): number {
    return this._image.naturalWidth;
  }

  intrinsicHeight(): number {
    return this._image.naturalHeight;
  }

  /** The full address. */
  url(): string {
    return this._image.src;
  }

  /**
   * Only `undefined` reads, so 0 is written like any other length. `ImageManager` gives ids of one
   * address the same object: a side set through one id is seen through the others.
   */
  private _length(side: 'width' | 'height', value: number | undefined): number | this {
    if (value === undefined) {
      return this._image[side];
    }
    this._image[side] = value;
    return this;
  }
}

export default ManagedImage;
