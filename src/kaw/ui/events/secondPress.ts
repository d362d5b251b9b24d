/**
 * A second fast press is meant for what the first one has hit. Where that has given way meanwhile, as a
 * row to the page that it opens, the press goes astray: it would hit what nobody has seen there yet.
 */
import { Element as ControlElement } from '../core/Element.ts';
import type { ControlEvent } from './ControlEvent.ts';

interface Press {
  /** Of a control. */
  element: Element;
  clientX: number;
  clientY: number;
  time: number;
}

/** In pixels and milliseconds. */
const DOUBLE_PRESS = { distance: 25, time: 500 };

let first: Press | undefined;

const secondPress = {
  /** To be asked once for each press, when it begins. */
  isAstray(event: ControlEvent, point: { clientX: number; clientY: number }): boolean {
    const { originalEvent = event, target } = event;
    const time = originalEvent.timeStamp;
    const isSecond =
      !!first &&
      time - first.time < DOUBLE_PRESS.time &&
      Math.hypot(point.clientX - first.clientX, point.clientY - first.clientY) <=
        DOUBLE_PRESS.distance &&
      // the device counts the presses of a mouse
      !(originalEvent instanceof MouseEvent && originalEvent.detail < 2);
    if (first && isSecond && hasGivenWay(first, target)) {
      first.time = time; // a third one is as blind
      return true;
    }
    const element = ControlElement.closestTo(target)?.getDomRef();
    first = element ? { element, ...point, time } : undefined;
    return false;
  },

  /** The controls are done with a press. The time that they needed doesn't count. */
  settle(time: number): void {
    if (first) {
      first.time = time;
    }
  },
};

function hasGivenWay({ element, clientX, clientY }: Press, target: Element): boolean {
  const present = document.getElementById(element.id) ?? element;
  const isPlaceKnown = clientX > 0 || clientY > 0;
  // a document without layout can't tell
  const isThere = [target, document.elementFromPoint?.(clientX, clientY) ?? present].some((found) =>
    present.contains(found),
  );
  return isPlaceKnown && !isThere;
}

export default secondPress;
