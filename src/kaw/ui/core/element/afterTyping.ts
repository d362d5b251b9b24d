import type { Element as ControlElement } from '../Element.ts';
import focusedElement from './focusedElement.ts';
import isWithin from './isWithin.ts';

/** With each of them somebody may have finished. */
const EVENTS = ['focusout', 'keyup', 'mouseup'];

/**
 * Calls back when whoever is typing into a row or the like has finished: has left the fields of all rows, or entered the
 * text of the last one. Who goes on to another field there is about to type again, and a press would miss what leaves
 * before its end.
 */
function afterTyping(
  element: ControlElement,
  aggregationName: string,
  callback: () => void,
  lastField?: ControlElement,
): void {
  const focused = focusedElement();
  const row = element._findFocusedChild(aggregationName) as ControlElement | undefined;
  const field = row && focused?._finishTyping && isWithin(focused, row) ? focused : undefined;
  const isEdited = !!field?._isEdited?.();
  const isInUse = isEdited || (field && field !== lastField);
  if (!isInUse && !element.getDomRef()?.matches(':active')) {
    callback();
    return;
  }
  const tryAgain = () => {
    for (const name of EVENTS) {
      document.removeEventListener(name, tryAgain, true);
    }
    // the field and the press have their turn first
    setTimeout(() => afterTyping(element, aggregationName, callback, isEdited ? field : lastField));
  };
  for (const name of EVENTS) {
    document.addEventListener(name, tryAgain, true);
  }
}

export default afterTyping;
