import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { Element as ControlElement } from '../Element.ts';
import Reference from '../popup/Reference.ts';
import Stacking from '../popup/Stacking.ts';
import focusedElement from './focusedElement.ts';
import isWithin from './isWithin.ts';

interface Openable extends ManagedObject {
  isOpen?(): boolean;
  close?(): unknown;
}

/**
 * Closes the popups of an element in which the user is working, and those that stand beside something in it,
 * before it comes to stand for something else.
 */
function closePopupsBelow(element: ControlElement): void {
  const focused = focusedElement();
  let current: Openable | null | undefined = focused && isWithin(focused, element) ? focused : null;
  while (current && current !== element) {
    const parent: Openable | null = current.getParent();
    if (current.isOpen?.()) {
      current.close?.();
    }
    current = parent;
  }
  for (const popup of [...Stacking.openPopups]) {
    if (element.getDomRef()?.contains(Reference.getElement(popup._oLastPosition?.of))) {
      popup.close();
    }
  }
}

export default closePopupsBelow;
