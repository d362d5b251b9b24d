/**
 * Scrolls one element of a control, keeps the position across renderings, and tells a growing list
 * when the user has reached the end.
 */
import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
import Geometry from '../../dom/Geometry.ts';
import type { Control } from '../Control.ts';

export interface ScrollSettings {
  /** The element that scrolls; by default the one around the content. */
  scrollContainerId?: string;
  horizontal?: boolean;
  vertical?: boolean;
}

interface GrowingList {
  load: () => void;
  isUpwards: boolean;
  onOverflow: (() => void) | undefined;
}

/** Pixels before the end at which the next page is asked for. */
const LOAD_DISTANCE = 100;

export class ScrollEnablement extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.core.delegate.ScrollEnablement');
  }

  readonly _control: Control;
  readonly _contentId: string | null | undefined;
  _containerId: string | undefined;
  _isHorizontal: boolean;
  _isVertical: boolean;
  _left = 0;
  _top = 0;
  /** Where the growing list has last been told of. A rendering can come between the user's scrolling and its event. */
  _toldTop = 0;
  _watched: HTMLElement | null = null;
  _growingList: GrowingList | undefined;

  constructor(control: Control, contentId?: string | null, settings: ScrollSettings = {}) {
    super();
    this._control = control;
    this._contentId = contentId;
    this._containerId = settings.scrollContainerId;
    this._isHorizontal = !!settings.horizontal;
    this._isVertical = !!settings.vertical;
    control.addDelegate(this);
  }

  override destroy(): void {
    this._control.removeDelegate(this);
    this._watch(null);
    this._growingList = undefined;
    super.destroy();
  }

  getContainerDomRef(): HTMLElement | null {
    if (this._containerId) {
      return document.getElementById(this._containerId);
    }
    return this._contentId
      ? (document.getElementById(this._contentId)?.parentElement ?? null)
      : this._control.getDomRef();
  }

  setContainerId(id: string): void {
    this._containerId = id;
    this.onAfterRendering();
  }

  setHorizontal(isOn: boolean): void {
    this._isHorizontal = isOn;
    this._applyDirections();
  }

  setVertical(isOn: boolean): void {
    this._isVertical = isOn;
    this._applyDirections();
  }

  /**
   * `load` is called at the end of the range, or at its start when growing upwards. Without it, no more. It is so for
   * one list at a time: the former one hears by `onOverflow` that its user can't scroll for more any longer.
   */
  setGrowingList(load?: (() => void) | null, direction?: string, onOverflow?: () => void): void {
    const former = this._growingList;
    this._growingList = load ? { load, isUpwards: direction === 'Upwards', onOverflow } : undefined;
    if (former && load && former.load !== load) {
      former.onOverflow?.();
    }
  }

  /** Whether scrolling calls this function. */
  isGrowingBy(load: () => void): boolean {
    return this._growingList?.load === load;
  }

  getScrollLeft(): number {
    return this.getContainerDomRef()?.scrollLeft ?? this._left;
  }

  getScrollTop(): number {
    return this.getContainerDomRef()?.scrollTop ?? this._top;
  }

  getScrollHeight(): number {
    return this.getContainerDomRef()?.scrollHeight ?? 0;
  }

  getMaxScrollTop(): number {
    const container = this.getContainerDomRef();
    return container ? container.scrollHeight - container.clientHeight : 0;
  }

  /** A container that is not rendered yet goes there when it is. */
  scrollTo(left: number, top: number): this {
    this._left = left;
    this._top = top;
    this._toldTop = top;
    this._restore();
    return this;
  }

  /** Brings an element of the content to the container's corner, at once. The offset moves on from there. */
  scrollToElement(
    element: Element,
    _duration = 0,
    [right, down]: readonly [number, number] = [0, 0],
    onlyIfNotVisible = false,
  ): this {
    const container = this.getContainerDomRef();
    if (!container?.contains(element)) {
      return this;
    }
    const outer = Geometry.boxOf(container);
    const inner = Geometry.boxOf(element);
    const left = inner.x - outer.x + right;
    const top = inner.y - outer.y + down;
    const isVisible =
      left >= 0 &&
      top >= 0 &&
      inner.x + inner.width <= outer.x + outer.width &&
      inner.y + inner.height <= outer.y + outer.height;
    return onlyIfNotVisible && isVisible
      ? this
      : this.scrollTo(container.scrollLeft + left, container.scrollTop + top);
  }

  onBeforeRendering(): void {
    this._left = this.getScrollLeft();
    this._top = this.getScrollTop();
  }

  onAfterRendering(): void {
    this._watch(this.getContainerDomRef());
    this._applyDirections();
    if (this._left || this._top) {
      this._restore();
    }
  }

  /** The container has scrolled. */
  handleEvent(): void {
    const formerTop = this._toldTop;
    this._left = this.getScrollLeft();
    this._top = this.getScrollTop();
    this._toldTop = this._top;

    const list = this._growingList;
    const end = this.getMaxScrollTop();
    if (!list || end <= 0) {
      return;
    }
    list.onOverflow?.();
    const isAtEnd = list.isUpwards
      ? this._top < formerTop && this._top < LOAD_DISTANCE
      : this._top > formerTop && end - this._top < LOAD_DISTANCE;
    if (isAtEnd) {
      list.load();
    }
  }

  _restore(): void {
    const container = this.getContainerDomRef();
    if (container) {
      container.scrollLeft = this._left;
      container.scrollTop = this._top;
    }
  }

  _watch(container: HTMLElement | null): void {
    this._watched?.removeEventListener('scroll', this);
    this._watched = container;
    container?.addEventListener('scroll', this);
  }

  _applyDirections(): void {
    const style = this.getContainerDomRef()?.style;
    if (style) {
      style.overflowX = this._isHorizontal ? 'auto' : 'hidden';
      style.overflowY = this._isVertical ? 'auto' : 'hidden';
    }
  }
}
export default ScrollEnablement;
