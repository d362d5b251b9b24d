import type { Element as ControlElement } from '../Element.ts';
import ElementRegistry from '../ElementRegistry.ts';

/** The element in which the focus is, or the given node. */
function focusedElement(node = document.activeElement): ControlElement | undefined {
  // most often nothing has it
  const id = node === document.body ? undefined : node?.closest('[data-kaw-ui]')?.id;
  return id ? (ElementRegistry.get(id) as ControlElement | undefined) : undefined;
}

export default focusedElement;
