import type { ControlEvent } from '../events/ControlEvent.ts';
import { SidewaysFinger } from '../events/SidewaysFinger.ts';
import stopsScrolling from './stopsScrolling.ts';

/** What a mouse would do where a finger does this. */
const MOUSE_EVENTS = {
  touchstart: ['mouseover', 'mousemove', 'mousedown'],
  touchmove: ['mousemove'],
  touchend: ['mouseup', 'mouseout', 'click'],
  touchcancel: ['mouseup', 'mouseout'],
};

/**
 * Lets a finger drag the elements: the library behind `interactions` knows only the mouse, so their
 * touches are told to it as events of a mouse. One finger at a time drags any of them; gestures of more
 * fingers stay what they are. Call it once for elements that have just become draggable or resizable.
 * What moves only sideways leaves the finger to the page until that shows; its style is `touch-action: pan-y`.
 */
function dragByFinger(elements: JQuery, { isSideways = false } = {}): void {
  const finger = new SidewaysFinger();
  let isDragging = false;
  let hadSecondFinger = false;

  elements.on('touchstart touchmove touchend touchcancel', (event) => {
    const touch = event as unknown as ControlEvent;
    if (isGone(event)) {
      return;
    }

    if (!isSideways || isDragging) {
      tell(event.originalEvent as TouchEvent);
    } else if (event.type === 'touchstart') {
      finger.wait(touch);
    } else {
      const press = event.type === 'touchmove' ? finger.move(touch) : undefined;
      for (const each of press ? [press, touch] : []) {
        tell(each.originalEvent as TouchEvent);
      }
    }
  });

  function tell(event: TouchEvent): void {
    const type = event.type as keyof typeof MOUSE_EVENTS;
    const isStart = type === 'touchstart';

    if (stopsScrolling(event)) {
      return;
    }
    if (isStart && !isDragging) {
      hadSecondFinger = false;
      followWhenGone(event.target!);
    }
    hadSecondFinger ||= event.touches.length > 1;

    if (isStart !== isDragging) {
      sendMouseEvents(event, MOUSE_EVENTS[type], hadSecondFinger);
      // while two fingers are left, the mouse has yet to be let go
      isDragging = isStart || type === 'touchmove' || event.touches.length > 1;
    }
  }

  /** What the page draws anew has lost its handlers, but keeps the finger's touches. */
  function followWhenGone(target: EventTarget): void {
    for (const type of Object.keys(MOUSE_EVENTS)) {
      target.addEventListener(type, tellWhenGone);
    }
  }

  function tellWhenGone(event: Event): void {
    if (isGone(event)) {
      tell(event as TouchEvent);
    }
  }
}

export default dragByFinger;

function isGone({ target }: { target: EventTarget | null }): boolean {
  return !(target as Node).isConnected;
}

/** A pinch that ends is no click. */
function sendMouseEvents(event: TouchEvent, types: string[], isPinch: boolean): void {
  if (event.touches.length > 1) {
    return;
  }
  // once the browser scrolls or zooms, it can't be kept from that
  if (event.cancelable) {
    event.preventDefault();
  }
  const { screenX, screenY, clientX, clientY } = event.changedTouches[0];

  for (const type of types.filter((name) => name !== 'click' || !isPinch)) {
    const place = { screenX, screenY, clientX, clientY };
    const init = { bubbles: true, cancelable: true, view: window, detail: 1, ...place };
    const target = isGone(event) ? document.body : event.target!;
    target.dispatchEvent(new MouseEvent(type, init));
  }
}
