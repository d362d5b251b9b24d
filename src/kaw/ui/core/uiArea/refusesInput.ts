import type { ControlEvent } from '../../events/ControlEvent.ts';
import Keys from '../../events/KeyCodeTable.ts';
import type { Control } from '../Control.ts';
import type { Element as ControlElement } from '../Element.ts';

const POINTER = new Set(['touchstart', 'mousedown', 'click', 'dblclick', 'contextmenu']);
const KEYS = new Set(['keydown', 'keypress']);
const TEXT_FIELD = 'input, textarea, [contenteditable]';

/**
 * Whether the user does something to a control that is busy or blocked: the control, and those around
 * it, don't hear of that. They do hear how a press ends that has begun before.
 */
function refusesInput({ type, target, which }: ControlEvent, element: ControlElement): boolean {
  if (POINTER.has(type)) {
    return !!target.closest?.('.kawUiBlockLayer') || isBusy(element);
  }
  // what is typed before the indicator appears must not get lost, and Escape is for the popup around it
  const isForControl = which !== Keys.ESCAPE && !target.matches?.(TEXT_FIELD);
  return KEYS.has(type) && isForControl && isBusy(element);
}

export default refusesInput;

/** Its indicator may still be to come. Where only a part is busy, the layer over that part decides. */
function isBusy(element: ControlElement): boolean {
  const control = element as Partial<Control>;
  return !!control.getBusy?.() && !control._sBusySection;
}
