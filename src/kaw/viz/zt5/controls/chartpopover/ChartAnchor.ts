import Geometry from '../../../../ui/dom/Geometry.ts';

/** Where the popover meets its chart: the chart's root, and an element that lies over the data point. */
export class ChartAnchor {
  root: HTMLElement | null = null;
  private _element: HTMLElement | undefined;

  /** A chart gets a new root with each new type, and after a failure. Without a target the last one stays. */
  findRoot(target: Element | null | undefined): void {
    if (target && !this.root?.contains(target)) {
      this.root = target.parentElement?.closest<HTMLElement>('.v-info') ?? null;
    }
  }

  tellScreenReaders(text: string): void {
    const item = this.root?.querySelector('.v-m-screenreader-container li');
    if (item) {
      item.textContent = text;
    }
  }

  /** Data points come and go with each drawing, so none of them can hold a popover. */
  cover(target: Element): HTMLElement {
    this._element ??= document.createElement('div');
    const element = this._element;

    element.style.cssText = 'position: absolute; left: 0; top: 0; pointer-events: none';
    (this.root ?? document.body).append(element);
    const origin = Geometry.boxOf(element);
    const { x, y, width, height } = Geometry.boxOf(target);
    Object.assign(element.style, {
      left: `${x - origin.x}px`,
      top: `${y - origin.y}px`,
      width: `${width}px`,
      height: `${height}px`,
    });
    return element;
  }

  /** Whether something of that width fits left or right of the element. True where that is unknown. */
  hasRoomBeside(needed: number): boolean {
    const available = Geometry.windowSize().width;
    if (!available || !this._element) {
      return true;
    }
    const { x, width } = Geometry.boxOf(this._element);
    return Math.max(x, available - x - width) >= needed;
  }

  destroy(): void {
    this._element?.remove();
    this._element = undefined;
    this.root = null;
  }
}

export default ChartAnchor;
