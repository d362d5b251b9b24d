import type { Element as ControlElement } from '../Element.ts';
import ElementRegistry from '../ElementRegistry.ts';

/** The element in which the focus is. */
function focusedElement(): ControlElement | undefined {
  const { activeElement, body } = document;
  // most often nothing has it
  const id = activeElement === body ? undefined : activeElement?.closest('[data-kaw-ui]')?.id;
  return id ? (ElementRegistry.get(id) as ControlElement | undefined) : undefined;
}

export default focusedElement;
