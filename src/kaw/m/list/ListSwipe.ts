/** Shows the list's swipe content over a row that the user has swiped, until a press somewhere else. */
import Localization from '../../base/i18n/Localization.ts';
import { Timers } from '../../base/util/Timers.ts';
import type { Control } from '../../ui/core/Control.ts';
import { RenderManager } from '../../ui/core/RenderManager.ts';
import Device from '../../ui/Device.ts';
import Geometry from '../../ui/dom/Geometry.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import type { SwipeDirection } from '../library.ts';
import PopupInstances from '../PopupInstances.ts';
import animation from '../shared/animation.ts';

export type SwipeCallback = (row: ListItemBase, content: Control) => void;

interface Swipe {
  row: ListItemBase;
  content: Control;
  container: HTMLElement;
  /** The rows, which take no presses meanwhile. */
  blocker: HTMLElement;
  /** Aborts all listeners. */
  listening: AbortController;
  /** Set while the content is on its way out. */
  stopWaiting?: () => void;
  callback?: SwipeCallback;
}

const OLD_NAMES: Partial<Record<SwipeDirection, SwipeDirection>> = {
  LeftToRight: 'BeginToEnd',
  RightToLeft: 'EndToBegin',
};

export class ListSwipe {
  readonly _list: ListBase;
  readonly _timers = new Timers();
  _active: Swipe | undefined;

  constructor(list: ListBase) {
    this._list = list;
  }

  start(event: ControlEvent, towards: 'left' | 'right'): void {
    const list = this._list;
    const swipeContent = list.getSwipeContent();
    const swipeDirection =
      (towards === 'left') === Localization.getRTL() ? 'BeginToEnd' : 'EndToBegin';
    const allowed = OLD_NAMES[list.getSwipeDirection()] ?? list.getSwipeDirection();
    if (this._active || !swipeContent || (allowed !== 'Both' && allowed !== swipeDirection)) {
      return;
    }
    const listItem = list
      ._getRows()
      .find((row) => row._getElements().some((part) => part.contains(event.target)));
    const isForRow = listItem && !isScrollable(event.target, list.getDomRef());
    if (isForRow && list.fireSwipe({ listItem, swipeContent, swipeDirection })) {
      this._show(listItem, swipeContent);
    }
  }

  out(callback?: SwipeCallback): void {
    const swipe = this._active;
    if (swipe) {
      swipe.stopWaiting?.();
      swipe.callback = callback ?? swipe.callback;
      swipe.container.classList.replace('kawMListSwpInAnim', 'kawMListSwpOutAnim');
      swipe.stopWaiting = animation.whenEnded(swipe.container, () => {
        this.finish();
        swipe.callback?.(swipe.row, swipe.content);
      });
    }
  }

  /** The row that was swiped, while its content is in view. */
  getRow(): ListItemBase | undefined {
    return this._active?.row;
  }

  /** To be told when the rows have changed: the content stays over its row. */
  follow(): void {
    this._place();
  }

  /** To be told of a row before it comes to stand for another entry. */
  leave(row: ListItemBase): void {
    if (row === this._active?.row) {
      this.finish();
    }
  }

  /** The list is about to be rendered, without the content. Who waits for its end still hears of it. */
  beforeRendering(): void {
    const { row, content, callback } = this._active ?? {};
    this.finish();
    if (row && content && callback) {
      this._timers.start(() => callback(row, content));
    }
  }

  destroy(): void {
    this.finish();
    this._timers.stopAll();
  }

  /** Takes the content away at once. */
  finish(): void {
    const swipe = this._active;
    if (!swipe) {
      return;
    }
    this._active = undefined;
    swipe.stopWaiting?.();
    swipe.listening.abort();
    swipe.container.remove();
    swipe.blocker.style.pointerEvents = 'auto';
    Device.resize.detachHandler(this._place, this);
    PopupInstances.removePopoverInstance(this._list);
  }

  _show(row: ListItemBase, content: Control): void {
    const root = this._list.getDomRef();
    const blocker = this._list.getNavigationRoot();
    if (!root || !blocker) {
      return;
    }
    const container = root.appendChild(document.createElement('div'));
    container.id = this._list.getId('swp');
    container.className = 'kawMListSwp kawMListSwpInAnim';
    new RenderManager().render(content, container);
    blocker.style.pointerEvents = 'none';

    this._active = { row, content, container, blocker, listening: new AbortController() };
    this._endOnPressOutside(root, this._active);
    this._place();
    Device.resize.attachHandler(this._place, this);
    PopupInstances.addPopoverInstance(this._list);
  }

  /** That press does nothing else. The end of the swipe itself is for what the finger has come from. */
  _endOnPressOutside(root: HTMLElement, { container, listening }: Swipe): void {
    let isPressed = false;
    const listen = (types: string[], handle: () => void) => {
      const listener = (event: Event) => {
        const isOfSwipe = !isPressed && /touch(end|cancel)/.test(event.type);
        if (!isOfSwipe && !event.composedPath().includes(container)) {
          // a finger that scrolls can't be stopped any more
          if (event.cancelable) {
            event.preventDefault();
          }
          event.stopPropagation();
          handle();
        }
      };
      for (const type of types) {
        root.addEventListener(type, listener, { capture: true, signal: listening.signal });
      }
    };
    listen(['touchstart', 'mousedown'], () => {
      isPressed = true;
    });
    listen(['touchend', 'touchcancel', 'click'], () => isPressed && this.out());
  }

  /** In the middle of the row's height. */
  _place(): void {
    const root = this._list.getDomRef();
    const element = this._active?.row.getDomRef();
    const row = element && Geometry.boxOf(element);
    if (this._active && root && row?.height) {
      const { container } = this._active;
      const margin = (row.height - Geometry.boxOf(container).height) / 2;
      container.style.top = `${row.y - Geometry.boxOf(root).y + margin}px`;
    }
  }
}
export default ListSwipe;

/** Whether a finger scrolls something in the row sideways, and so doesn't mean the row. */
function isScrollable(target: Element, list: Element | null): boolean {
  let area: Element | null = target;
  while (area && area !== list) {
    const isCut = area.scrollWidth > area.clientWidth;
    if (isCut && /auto|scroll/.test(getComputedStyle(area).overflowX)) {
      return true;
    }
    area = area.parentElement;
  }
  return false;
}
