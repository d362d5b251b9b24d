import type { Size } from '../../../ui/dom/Geometry.ts';
import UADetector from '../../framework/common/util/UADetector.ts';
import layoutSizeOf from '../../framework/interaction/layoutSizeOf.ts';
import Motion from '../svg/Motion.ts';
import FrameInput from './FrameInput.ts';
import type UIComponent from './UIComponent.ts';

/** Holds a chart in an element of the page, brings it the input there, and follows its size when asked to. */
export class VizFrame {
  readonly container: HTMLElement;
  private readonly _holder: HTMLElement;
  private readonly _input: FrameInput;
  private _size: Size;
  private _component?: UIComponent;
  private _observer?: ResizeObserver;
  /** Paper may be narrower than the window, and observers hear of it only when all is printed. */
  private readonly _paper = window.matchMedia?.('print');
  private readonly _fitPaper = (): void => {
    this._followHolder();
    Motion.finish();
  };

  /** Without a size it takes that of the holder. */
  constructor(holder: HTMLElement, size?: Partial<Size> | null) {
    this._holder = holder;
    this._size = { ...layoutSizeOf(holder), ...known(size) };
    this.container = holder.appendChild(document.createElement('div'));
    this.container.className = 'v-viz';
    this.container.style.position = 'relative';
    if (UADetector.isWindowsSurface()) {
      // there the browser takes over a finger that drags, unless it is told beforehand
      this.container.style.touchAction = 'none';
    }
    this._input = new FrameInput(this.container);
    this._resizeElement();
  }

  /** Puts the component in, which from now on has the frame's size. */
  place(component: UIComponent): void {
    this._component = component;
    this._fill(component);
    this.container.append(component.container);
    component.markAttached();
  }

  size(): Size;
  size(size: Size): this;
  size(size?: Size): Size | this {
    if (!size) {
      return { ...this._size };
    }
    this._size = { width: size.width, height: size.height };
    this._resizeElement();
    if (this._component) {
      this._fill(this._component);
    }
    return this;
  }

  width(): number {
    return this._size.width;
  }

  height(): number {
    return this._size.height;
  }

  /** Whether the frame follows the holder. A size of 0 is not known yet, and changes nothing. */
  autoResize(isOn: boolean): void {
    this._observer?.disconnect();
    this._observer = undefined;
    this._paper?.removeEventListener('change', this._fitPaper);

    if (isOn) {
      this._observer = new ResizeObserver(() => this._followHolder());
      this._observer.observe(this._holder);
      this._paper?.addEventListener('change', this._fitPaper);
    }
  }

  /** Whether the mouse events are dropped that a mobile device makes up of touches. */
  suppressMouseOnMobile(isOn: boolean): void {
    this._input.suppressesMouse = isOn;
  }

  destroy(): void {
    this.autoResize(false);
    this._input.destroy();
    this._component = undefined;
    this.container.remove();
  }

  private _fill(component: UIComponent): void {
    component.frame({ x: 0, y: 0, ...this._size });
  }

  private _followHolder(): void {
    const { width, height } = layoutSizeOf(this._holder);

    if (width > 0 && height > 0) {
      this.size({ width, height });
    }
  }

  private _resizeElement(): void {
    this.container.style.width = `${this._size.width}px`;
    this.container.style.height = `${this._size.height}px`;
  }
}

/** The sides that have a length. */
function known(size: Partial<Size> | null | undefined): Partial<Size> {
  return Object.fromEntries(Object.entries(size ?? {}).filter(([, length]) => Number(length) > 0));
}

export default VizFrame;
