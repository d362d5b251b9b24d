/**
 * Dragging with a finger: the library behind `kaw/ui/dom/interactions` knows only the mouse, so the
 * touches of an element are told to it as events of a mouse.
 */
import Device from '../../../ui/Device.ts';

/** What a mouse would do where a finger does this. */
const MOUSE_EVENTS = {
  touchstart: ['mouseover', 'mousemove', 'mousedown'],
  touchmove: ['mousemove'],
  touchend: ['mouseup', 'mouseout', 'click'],
  touchcancel: ['mouseup', 'mouseout'],
};

const Utils = {
  /**
   * Call it once for elements that have just become draggable or resizable. One finger at a time drags
   * any of them; gestures of more fingers stay what they are.
   */
  _setupMobileDraggable(elements: JQuery): void {
    if (!Device.browser.mobile) {
      return;
    }
    let isDragging = false;
    let hadSecondFinger = false;

    elements.on('touchstart touchmove touchend touchcancel', ({ originalEvent }) => {
      const event = originalEvent as TouchEvent;
      const type = event.type as keyof typeof MOUSE_EVENTS;
      const isStart = type === 'touchstart';

      if (isStart && !isDragging) {
        hadSecondFinger = false;
      }
      hadSecondFinger ||= event.touches.length > 1;

      if (isStart !== isDragging) {
        sendMouseEvents(event, MOUSE_EVENTS[type], hadSecondFinger);
        // while two fingers are left, the mouse has yet to be let go
        isDragging = isStart || type === 'touchmove' || event.touches.length > 1;
      }
    });
  },
};

/** A pinch that ends is no click. */
function sendMouseEvents(event: TouchEvent, types: string[], isPinch: boolean): void {
  if (event.touches.length > 1) {
    return;
  }
  event.preventDefault();
  const { screenX, screenY, clientX, clientY } = event.changedTouches[0];

  for (const type of types.filter((name) => name !== 'click' || !isPinch)) {
    const place = { screenX, screenY, clientX, clientY };
    const init = { bubbles: true, cancelable: true, view: window, detail: 1, ...place };
    event.target!.dispatchEvent(new MouseEvent(type, init));
  }
}

export default Utils;
