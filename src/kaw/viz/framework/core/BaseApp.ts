import type { Size } from '../../../ui/dom/Geometry.ts';
import Locale from '../common/locale/Locale.ts';
import DOM from '../common/util/DOM.ts';
import type { ChartSize } from './options.ts';

/** What a chart has to do with its surroundings: its container, its size, and changes of the locale. */
export abstract class BaseApp {
  _container?: HTMLElement;
  /** The size as it was asked for; missing until the chart is first sized. */
  _size?: ChartSize;

  protected _watchesContainer = true;
  private _currentSize: Size = { width: 0, height: 0 };
  /** The sides that stay as they were asked for while the others follow the container. */
  private _fixedSides: ChartSize = {};
  private _observer?: ResizeObserver;
  private readonly _localeListener = { fn: () => this._localeChanged() };

  constructor() {
    Locale.addListener(this._localeListener);
  }

  /** A size without `auto` follows the container only where it lacks a width or a height. */
  size(): Size & { auto: boolean };
  size(size: ChartSize | undefined): this;
  size(...given: [ChartSize?]): this | (Size & { auto: boolean }) {
    if (given.length === 0) {
      return { ...this._currentSize, auto: this._size?.auto ?? true };
    }

    const [size] = given;
    if (size) {
      const auto = size.auto ?? (size.width === undefined || size.height === undefined);
      this._size = { ...size, auto };
      this._fixedSides = size.auto ? {} : size;
      this._autoResize(auto);
      this._followSize();
    }
    return this;
  }

  destroy(): void {
    Locale.removeListener(this._localeListener);
    this._autoResize(false);
  }

  /**
   * Settles the current size: what was asked for, and the container's for a side that was not. The
   * host replaces this operation, so it is always called through the chart.
   */
  _setDefaultSize(auto = true): void {
    const [width, height] = (['width', 'height'] as const).map((side) => {
      const asked = Number.parseInt(String(this._size?.[side]), 10);
      return asked >= 0 ? asked : this._containerSide(side);
    });

    this._setCurrentSize({ width, height });
    if (!this._size) {
      this._size = { auto };
      this._autoResize(auto);
    }
  }

  _setCurrentSize({ width, height }: Size): void {
    this._currentSize = { width, height };
  }

  _autoResize(isOn: boolean): void {
    this._observer?.disconnect();
    this._observer = undefined;

    if (isOn && this._watchesContainer && this._container) {
      this._observer = new ResizeObserver(() => this._containerResized());
      this._observer.observe(this._container);
    }
  }

  abstract _onSizeChange(size: Size): void;

  abstract _localeChanged(): void;

  protected _getCurrentSize(): Size {
    return { ...this._currentSize };
  }

  /** Answers whether the size has changed by this. */
  protected _settleSize(): boolean {
    const { width, height } = this._currentSize;

    this._setDefaultSize();
    return width !== this._currentSize.width || height !== this._currentSize.height;
  }

  protected _isRenderable(): boolean {
    const isHidden =
      this._size?.invisibleRender === false &&
      DOM.getBrowserComputedStyle(this._container!, 'visibility') === 'hidden';
    return this._currentSize.width > 0 && this._currentSize.height > 0 && !isHidden;
  }

  private _followSize(): void {
    if (this._settleSize()) {
      this._onSizeChange(this._getCurrentSize());
    }
  }

  private _containerResized(): void {
    const width = this._containerSide('width');
    const height = this._containerSide('height');

    if (width > 0 && height > 0) {
      this._size = {
        ...this._size,
        width: this._fixedSides.width ?? width,
        height: this._fixedSides.height ?? height,
      };
      this._followSize();
    }
  }

  /** 0 when it is unknown. */
  private _containerSide(side: 'width' | 'height'): number {
    const container = this._container;
    if (!container) {
      return 0;
    }
    const measured = side === 'width' ? container.clientWidth : container.clientHeight;
    const style = measured ? '' : String(DOM.getBrowserComputedStyle(container, side));

    return measured || (style.endsWith('px') ? Number.parseInt(style, 10) : 0);
  }
}

export default BaseApp;
