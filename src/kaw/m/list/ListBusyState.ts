/** Shows a list as busy while its binding waits for data, with the animation where the user can see it. */
import { Timers } from '../../base/util/Timers.ts';
import BusyIndicatorUtils from '../../ui/core/BusyIndicatorUtils.ts';
import focusedElement from '../../ui/core/element/focusedElement.ts';
import type { ListBase } from '../ListBase.ts';
import scrollDelegateOf from './scrollDelegateOf.ts';

export class ListBusyState {
  readonly _list: ListBase;
  readonly _timers = new Timers();
  /** Data was asked for, and the list or its growing trigger shows that. */
  _bBusy = false;
  _observer: IntersectionObserver | undefined;

  constructor(list: ListBase) {
    this._list = list;
  }

  destroy(): void {
    this._timers.stopAll();
    this._observer?.disconnect();
  }

  show(): void {
    const list = this._list;
    if (!this._bBusy && list.getEnableBusyIndicator() && !list.getBusy()) {
      this._bBusy = true;
      list.setBusy(true, 'listUl');
    }
  }

  /** A form may read the entries along, and a binding can ask for them while the list still takes its change. */
  awaitFirstRows(): void {
    const list = this._list;
    const binding = list._getItemsBinding();
    if (binding?.isResolved() && binding.isReading() && list._getRows().length === 0) {
      this.show();
    }
  }

  hide(): void {
    if (!this._bBusy) {
      return;
    }
    this._bBusy = false;
    if (this._list.getEnableBusyIndicator()) {
      this._list.setBusy(false, 'listUl');
    }
    this._list._navigation.passFocusOn();
  }

  /**
   * Whether somebody is going through the fields of a row while others are on their way, or has left one by pressing
   * a button there. The layer would take the next keys, and half a text would be saved, or it would take the press.
   */
  isInUse(): boolean {
    const list = this._list;
    const rows = list.getDomRef('listUl');
    if (!this._bBusy || !rows) {
      return false;
    }
    const focused = rows.contains(document.activeElement) ? focusedElement() : undefined;
    // rows and columns take the focus, too
    const isInside = !!focused && focused !== list && focused.getParent() !== list;
    return (isInside && !focused.isA('kaw.m.Button')) || rows.matches(':active');
  }

  /** To be called when the list has become busy, or is so no more. */
  follow(): void {
    const isBusy = this._list.getBusy();
    // until the entries are there, nobody knows that there are none: the text "No data" waits for them
    this._list.getDomRef()?.classList.toggle('kawMListWaiting', isBusy);
    this.destroy();
    if (isBusy && typeof IntersectionObserver === 'function') {
      this._timers.start(() => this._observe(), this._list.getBusyIndicatorDelay());
    }
  }

  _observe(): void {
    const list = this._list;
    const section = list.getDomRef(list._sBusySection);
    const animation = list.getDomRef('busyIndicator')?.firstElementChild;
    if (section && !animation && this.isInUse()) {
      // the layer comes later
      this._timers.start(() => this._observe(), BusyIndicatorUtils.RETRY_TIME);
      return;
    }
    const root = scrollDelegateOf(list, true)?.getContainerDomRef();
    if (!section || !(animation instanceof HTMLElement) || !root) {
      return;
    }
    this._observer = new IntersectionObserver(
      ([entry], observer) => {
        observer.disconnect();
        centre(animation, entry);
      },
      { root },
    );
    this._observer.observe(section);
  }
}
export default ListBusyState;

/** Puts the animation into the middle of what can be seen of the busy section. */
function centre(animation: HTMLElement, entry: IntersectionObserverEntry): void {
  const ratio = entry.intersectionRatio;
  if (ratio <= 0 || ratio >= 1) {
    return;
  }
  if (entry.rootBounds && entry.intersectionRect.height >= entry.rootBounds.height) {
    animation.style.position = 'sticky';
  } else {
    const hiddenAbove = entry.boundingClientRect.top < 0 ? 1 - ratio : 0;
    animation.style.top = `${(hiddenAbove + ratio / 2) * 100}%`;
  }
}
