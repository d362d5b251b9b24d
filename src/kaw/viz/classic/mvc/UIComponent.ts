import type { Size } from '../../../ui/dom/Geometry.ts';
import Observable, { type ObservableConfig } from '../base/Observable.ts';

export interface UIComponentOptions extends ObservableConfig {
  size?: Size;
  autoResizingMask?: number;
  hidden?: boolean;
}

/** A rectangle of the engine's user interface, with an element of its own. */
export class UIComponent extends Observable {
  static readonly Autosizing = { FlexibleWidth: 2, FlexibleHeight: 16 };

  readonly container: HTMLElement = document.createElement('div');
  private _size: Size;

  constructor(options: UIComponentOptions = {}) {
    super(options);
    this._size = options.size ?? { width: 1, height: 1 };
    this.container.style.position = 'relative';
    this._resizeElement();
    if (options.hidden) {
      this.container.style.display = 'none';
    }
  }

  get events(): string[] {
    return ['beforeShow', 'afterShow', 'beforeHide', 'afterHide', 'sizeChanged'];
  }

  size(): Size;
  size(size: Size): this;
  size(size?: Size): Size | this {
    if (!size) {
      return { ...this._size };
    }
    const old = this._size;
    if (size.width !== old.width || size.height !== old.height) {
      this._size = { width: size.width, height: size.height };
      this._resizeElement();
      this.doContentResize(old, this._size);
    }
    return this;
  }

  markAttached(): void {}

  markShow(): void {
    this.container.style.display = 'block';
  }

  detach(): this {
    this.container.remove();
    return this;
  }

  destroy(): void {
    this.doDestroy();
    this.detach();
  }

  doContentResize(_old: Size, _size: Size): void {}

  doDestroy(): void {}

  private _resizeElement(): void {
    this.container.style.width = `${this._size.width}px`;
    this.container.style.height = `${this._size.height}px`;
  }
}

export default UIComponent;
