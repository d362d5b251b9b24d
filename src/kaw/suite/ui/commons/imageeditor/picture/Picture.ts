/**
 * The two canvases of an editor. One is shown and drawn into; the other holds the picture as it was
 * last stored, which all drawing starts from. Where the document can't draw, everything stays empty.
 */
import type { Size } from './canvasSize.ts';

export interface Region extends Size {
  x: number;
  y: number;
}

export class Picture {
  readonly canvas: HTMLCanvasElement = document.createElement('canvas');
  readonly saved: HTMLCanvasElement = document.createElement('canvas');

  constructor() {
    // the pixels below the handles of the crop area are read all the time
    this.canvas.getContext('2d', { willReadFrequently: true });
    resize(this.saved, { width: 0, height: 0 });
  }

  clear(): void {
    resize(this.canvas, { width: 0, height: 0 });
    resize(this.saved, { width: 0, height: 0 });
  }

  /** What is shown becomes the stored picture. */
  store(): void {
    draw(this.saved, this.canvas, this.canvas);
  }

  restore(): void {
    draw(this.canvas, this.saved, this.saved);
  }

  /** Shows an image, or the stored picture, in this size. */
  show(size: Size, image: CanvasImageSource = this.saved): void {
    draw(this.canvas, image, size);
  }

  /**
   * Turns the stored picture clockwise, about its centre. The canvas grows to hold all of it, as far as
   * `limit` allows.
   */
  rotate(degrees: number, limit: (size: Size) => Size): void {
    const { width, height } = this.saved;
    const angle = (degrees * Math.PI) / 180;
    const [sine, cosine] = [Math.abs(Math.sin(angle)), Math.abs(Math.cos(angle))];
    const wanted = {
      width: Math.trunc(width * cosine + height * sine),
      height: Math.trunc(width * sine + height * cosine),
    };
    const size = limit(wanted);
    const factor = size.width / wanted.width;
    const context = resize(this.canvas, size);
    if (!context) {
      return;
    }
    context.save();
    context.translate(size.width / 2, size.height / 2);
    context.rotate(angle);
    context.translate(-size.width / 2, -size.height / 2);
    // not rounded: a quarter turn must leave every pixel as it is
    context.drawImage(
      this.saved,
      (size.width - width * factor) / 2,
      (size.height - height * factor) / 2,
      width * factor,
      height * factor,
    );
    context.restore();
  }

  /** Mirrors the stored picture. */
  flip(vertical: boolean, horizontal: boolean): void {
    const { width, height } = this.saved;
    const context = resize(this.canvas, { width, height });
    if (context) {
      context.save();
      context.translate(horizontal ? width : 0, vertical ? height : 0);
      context.scale(horizontal ? -1 : 1, vertical ? -1 : 1);
      context.drawImage(this.saved, 0, 0);
      context.restore();
    }
  }

  /** Leaves a region of what is shown. With a shape, only what lies below that is seen. */
  crop(region: Region, drawShape?: (context: CanvasRenderingContext2D) => void): void {
    const { x, y, width, height } = region;
    const piece = document.createElement('canvas');
    const context = resize(piece, region);
    if (!context) {
      return;
    }
    if (drawShape) {
      drawShape(context);
      context.globalCompositeOperation = 'source-in';
    }
    context.drawImage(this.canvas, x, y, width, height, 0, 0, width, height);
    this.show(region, piece);
  }

  /** Lets a function change the pixels of what is shown. */
  changePixels(change: (pixels: Uint8ClampedArray) => void): void {
    changePixels(this.canvas, change);
  }

  /** The stored picture in a canvas of its own, after a function has changed the pixels. */
  copy(change: (pixels: Uint8ClampedArray) => void): HTMLCanvasElement {
    const copy = document.createElement('canvas');
    draw(copy, this.saved, this.saved);
    changePixels(copy, change);
    return copy;
  }
}
export default Picture;

function changePixels(
  canvas: HTMLCanvasElement,
  change: (pixels: Uint8ClampedArray) => void,
): void {
  const context = canvas.getContext('2d');
  if (context && canvas.width && canvas.height) {
    const image = context.getImageData(0, 0, canvas.width, canvas.height);
    change(image.data);
    context.putImageData(image, 0, 0);
  }
}

/** Empties the canvas too. */
function resize(
  canvas: HTMLCanvasElement,
  { width, height }: Size,
): CanvasRenderingContext2D | null {
  Object.assign(canvas, { width, height });
  return canvas.getContext('2d');
}

function draw(canvas: HTMLCanvasElement, image: CanvasImageSource, { width, height }: Size): void {
  const context = resize(canvas, { width, height });
  // an empty canvas can't be drawn
  if (width && height) {
    context?.drawImage(image, 0, 0, width, height);
  }
}
