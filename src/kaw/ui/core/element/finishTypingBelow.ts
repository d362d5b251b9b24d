import type { Element as ControlElement } from '../Element.ts';
import focusedElement from './focusedElement.ts';
import isWithin from './isWithin.ts';

/**
 * Commits what the user is typing into an element, or into one below it, before that goes out of sight
 * or shows something else. `isDue` can spare a field that neither happens to. Answers whether there is a field
 * to which it happens.
 */
function finishTypingBelow(
  element: ControlElement,
  isDue: (field: ControlElement) => boolean = () => true,
): boolean {
  const field = focusedElement();
  if (field?._finishTyping && isWithin(field, element) && isDue(field)) {
    field._finishTyping();
    return true;
  }
  return false;
}

export default finishTypingBelow;
