/**
 * A second fast press is meant for what the first one has hit. Where that has given way meanwhile, as a
 * row to the page that it opens, the press goes astray: it would hit what nobody has seen there yet. So it
 * does where a list's row stands for the next entry by now, since the first press has deleted its own, and
 * in a popup that the first press has closed, which a busy device still shows.
 *
 * A single press goes astray, too, where its row stands for another entry before it is released, or did so
 * already when the press began and the document had not followed yet.
 */
import { Element as ControlElement } from '../core/Element.ts';
import Stacking from '../core/popup/Stacking.ts';
import shownEntries, { type ShownEntry } from '../model/support/shownEntries.ts';
import type { ControlEvent } from './ControlEvent.ts';

interface Press {
  /** Of a control. */
  element: Element;
  entries: ShownEntry[];
  clientX: number;
  clientY: number;
  time: number;
}

/** In pixels and milliseconds. */
const DOUBLE_PRESS = { distance: 25, time: 500 };

let first: Press | undefined;
let isRepeated = false;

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
    isRepeated = !!first && isSecond && isAt(first, target);
    if (first && isSecond && hasGivenWay(first, target)) {
      first.time = time; // a third one is as blind
      return true;
    }
    const control = ControlElement.closestTo(target);
    const element = control?.getDomRef();
    const entries = shownEntries.of(control, true);
    first = element ? { element, entries, ...point, time } : undefined;
    // a field would take the focus, and what is typed next, for an entry that its user hasn't seen there
    return secondPress.hasLostEntry();
  },

  /** Whether what happens now comes from a second fast press on what lies at the place of the first. */
  isUnderWay(): boolean {
    return isRepeated && !!first && performance.now() - first.time < DOUBLE_PRESS.time;
  },

  /**
   * Whether the entry of the present press is gone: its beginning ends the input into a filter, and others come.
   * The target is what lies there by now, if that isn't what was pressed.
   */
  hasLostEntry(target?: Element): boolean {
    return !!first && isReplaced(first, target);
  },

  /** The controls are done with a press. The time that they needed doesn't count. */
  settle(time: number): void {
    if (first) {
      first.time = time;
    }
  },

  /** The finger has scrolled or swiped, so that the next press is none that follows it blindly. */
  forget(): void {
    first = undefined;
  },
};

function hasGivenWay(former: Press, target: Element): boolean {
  const { clientX, clientY } = former;
  const present = presentOf(former);
  const isPlaceKnown = clientX > 0 || clientY > 0;
  // a document without layout can't tell
  const isThere = [target, document.elementFromPoint?.(clientX, clientY) ?? present].some((found) =>
    present.contains(found),
  );
  return isPlaceKnown && (!isThere || Stacking.isClosing(present) || isReplaced(former));
}

/** A button beside that place is another one, be it ever so near. */
function isAt({ clientX, clientY }: Press, target: Element): boolean {
  const found = document.elementFromPoint?.(clientX, clientY) ?? target;
  return found.contains(target) || target.contains(found);
}

/** The control may have been rendered anew. */
function presentOf({ element }: Press): Element {
  return document.getElementById(element.id) ?? element;
}

function isReplaced(former: Press, present = presentOf(former)): boolean {
  const control = ControlElement.closestTo(present);
  return shownEntries.areReplaced(former.entries, shownEntries.of(control));
}

export default secondPress;
