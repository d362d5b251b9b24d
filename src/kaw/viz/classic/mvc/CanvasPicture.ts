/** A picture of a chart with too many data points for a live one. */
export class CanvasPicture {
  readonly canvas: HTMLCanvasElement;
  /** Stands for the latest picture; earlier ones come too late. */
  private _request: object | null = null;

  constructor(parent: HTMLElement) {
    this.canvas = parent.appendChild(document.createElement('canvas'));
    Object.assign(this.canvas.style, { position: 'absolute', left: '0', top: '0' });
    this.clear();
  }

  /** Calls back when the picture is there. Where images of SVG can't be drawn, that never happens. */
  draw(svg: string, { width, height }: { width: number; height: number }, done: () => void): void {
    const image = new Image();
    const request = {};

    this._request = request;
    image.onload = () => {
      const context = this.canvas.getContext('2d');
      if (context && request === this._request) {
        this._resize(width, height);
        context.drawImage(image, 0, 0, width, height);
        done();
      }
    };
    image.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`;
  }

  clear(): void {
    this._request = null;
    this._resize(0, 0);
  }

  /** Empties the canvas as well. */
  private _resize(width: number, height: number): void {
    Object.assign(this.canvas, { width, height });
    Object.assign(this.canvas.style, { width: `${width}px`, height: `${height}px` });
  }
}

export default CanvasPicture;
