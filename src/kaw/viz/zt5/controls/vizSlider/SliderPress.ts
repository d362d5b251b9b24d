/*
 * Tracks one press on a slider from its start to its release. The caller first asks accept whether
 * and where the press counts, then hands follow the callbacks for moving and ending. The listeners
 * sit on the document, so the drag goes on outside the slider, and they are removed at the
 * release, on destroy or when another press is followed.
 */
import type { Slider } from '../../../../m/Slider.ts';
import stopsScrolling from '../../../../ui/dom/stopsScrolling.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';

/** What a slider does from the press to the release. */
export interface Drag {
  move(clientX: number): void;
  end(): void;
}

const PRESSED = 'kawMSliderPressed';
const ENDS = ['touchend', 'touchcancel', 'mouseup'];

/** Follows the one finger, or the mouse, that has gone down on a slider, wherever it goes. */
export class SliderPress {
  private readonly _slider: Slider;
  private _listeners: [string, (event: Event) => void][] = [];
  private _focusTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(slider: Slider) {
    this._slider = slider;
  }

  /** Where a press is; nothing for one that the slider ignores. */
  accept(event: ControlEvent): number | undefined {
    const slider = this._slider;
    const fingers = Array.from(event.touches ?? []).filter(
      ({ target }) => target instanceof Node && slider.getDomRef()?.contains(target),
    );

    event.setMarked();
    // Preventing the default would keep an input field from getting the focus by this press.
    if (!event.target.className.includes('kawMInput')) {
      event.preventDefault();
    }
    const isIgnored =
      fingers.length > 1 ||
      event.button ||
      event.srcControl !== slider ||
      stopsScrolling(event.originalEvent);
    // A position of 0 is a valid press, so callers must compare with undefined.
    return isIgnored || !slider.getEnabled() ? undefined : event.targetTouches?.[0]?.clientX;
  }

  follow(press: ControlEvent, focused: HTMLElement | null, drag: Drag): void {
    const byMouse = press.originalEvent instanceof MouseEvent;
    const finger = press.targetTouches?.[0]?.identifier;
    // Gives nothing for another mouse button or another finger, so neither can move or end this
    // drag.
    const pointOf = (event: Event) =>
      event instanceof MouseEvent
        ? !event.button && event
        : Array.from((event as TouchEvent).changedTouches).find((one) => one.identifier === finger);
    const move = (event: Event) => {
      const point = pointOf(event);
      if (point && this._slider.getEnabled()) {
        event.preventDefault();
        drag.move(point.clientX);
      }
    };
    const end = (event: Event) => {
      if (pointOf(event)) {
        // The listeners are gone before the callback runs, so the drag ends only once.
        this._release();
        drag.end();
      }
    };

    // Drops a former press without calling its end.
    this.destroy();
    this._listen(byMouse ? 'mousemove' : 'touchmove', move);
    for (const type of ENDS) {
      this._listen(type, end);
    }
    this._slider.getDomRef('inner')?.classList.add(PRESSED);
    this._focusTimer = setTimeout(() => focused?.focus(), 0);
  }

  destroy(): void {
    clearTimeout(this._focusTimer);
    this._release();
  }

  private _listen(type: string, listener: (event: Event) => void): void {
    this._listeners.push([type, listener]);
    // Browsers may treat touch listeners on the document as passive, and preventDefault would then
    // have no effect in move.
    document.addEventListener(type, listener, { passive: false });
  }

  private _release(): void {
    // Emptying the list while reading it makes a second release harmless.
    for (const [type, listener] of this._listeners.splice(0)) {
      document.removeEventListener(type, listener);
    }
    this._slider.getDomRef('inner')?.classList.remove(PRESSED);
  }
}

export default SliderPress;
