import Device from '../../Device.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import type { CalendarView } from './CalendarView.ts';

/** In pixels, along either axis. */
const TAP_TOLERANCE = 10;

/**
 * Tells mouse from finger for a view. A mouse chooses when it goes down, so that it can drag; a
 * finger when it is lifted, so that it can scroll. On a touch device, mouse events stand for a finger.
 */
export class ViewPointer {
  readonly #view: CalendarView;
  #downAt = { x: 0, y: 0 };

  constructor(view: CalendarView) {
    this.#view = view;
  }

  /** Whether the event is the primary button of a real mouse going down. */
  isMousePress(event: ControlEvent): boolean {
    const hasMouse = !Device.support.touch || Device.system.combi;
    return hasMouse && event.type === 'mousedown' && !event.button && !isEcho(event);
  }

  /** The press is the view's: it selects no text, and a popup around the view stays open. */
  consume(event: ControlEvent): void {
    event.preventDefault();
    event.setMarked('cancelAutoClose');
  }

  onmousedown(event: ControlEvent): void {
    this.#downAt = { x: event.clientX ?? 0, y: event.clientY ?? 0 };
  }

  onmouseup(event: ControlEvent): void {
    if (isEcho(event) || this.#view._onMouseRelease(event)) {
      return;
    }
    const { x, y } = this.#downAt;
    const travel = Math.max(Math.abs((event.clientX ?? 0) - x), Math.abs((event.clientY ?? 0) - y));
    const isFinger = Device.support.touch && !Device.system.combi;
    if (isFinger && event.button !== 2 && travel <= TAP_TOLERANCE) {
      this.#view._onFingerTap(event);
    }
  }

  ontap(event: ControlEvent): void {
    if (event.originalEvent?.type === 'touchend') {
      this.#view._onFingerTap(event);
    }
  }
}

export default ViewPointer;

function isEcho(event: ControlEvent): boolean {
  return event.isMarked('delayedMouseEvent');
}
