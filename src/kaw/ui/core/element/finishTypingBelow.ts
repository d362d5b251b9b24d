import type { Context } from '../../model/Context.ts';
import type { Element as ControlElement } from '../Element.ts';
import focusedElement from './focusedElement.ts';
import isWithin from './isWithin.ts';
import shownContext from './shownContext.ts';

/**
 * Commits what the user is typing into an element, or into one below it, before that goes out of sight
 * or shows something else. `isDue` can spare a field that neither happens to, by the entry that it shows. A text
 * for an entry that the user has deleted has nowhere to go. Nor has one for an entry that a save is taking out of the
 * page: its user has meant neither that nor the one that comes, so further keys go nowhere as well. Answers whether
 * there was a field to end with.
 */
function finishTypingBelow(
  element: ControlElement,
  modelName?: string,
  isDue: (shown: Context | null | undefined, field: ControlElement) => boolean = () => true,
): boolean {
  const field = focusedElement();
  if (!field?._finishTyping || !isWithin(field, element)) {
    return false;
  }
  const shown = shownContext(field, modelName);
  if (!isDue(shown, field)) {
    return false;
  }
  if (shown?.isDeleted?.()) {
    field._dropTyping?.();
  } else if (shown?.isBeingLeft?.()) {
    const isTyping = field._isEdited?.();
    field._dropTyping?.();
    if (isTyping) {
      kaw.ui.require('kaw/ui/core/FocusHandler')?.release();
    }
  } else {
    field._finishTyping();
  }
  return true;
}

export default finishTypingBelow;
