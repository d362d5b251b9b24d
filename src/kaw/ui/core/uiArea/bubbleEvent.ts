import containsOrEquals from '../../dom/containsOrEquals.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import { Element as ControlElement } from '../Element.ts';

/**
 * Hands an event of the document to an element and on to those around it, up to the root of their UI
 * area, until one of them stops it. Each gets it as every pseudo event that it stands for, and then
 * under its own type. `afterElement` is called when an element has had them all.
 */
function bubbleEvent(
  event: ControlEvent,
  source: ControlElement,
  root: Element | null,
  afterElement: (element: ControlElement) => void,
): void {
  const types = [...event.getPseudoTypes(), event.type];
  const scopeId = event.getMark('scopeCheckId');
  const scope = typeof scopeId === 'string' ? document.getElementById(scopeId) : null;

  let element: ControlElement | undefined = source;
  while (element?.isActive() && !event.isPropagationStopped()) {
    if (!scope || containsOrEquals(element.getDomRef(), scope)) {
      for (const type of types) {
        event.type = type;
        event.currentTarget = element.getDomRef()!;
        element._handleEvent(event);
        if (event.isImmediatePropagationStopped()) {
          break;
        }
      }
      afterElement(element);
      if (
        event.isPropagationStopped() ||
        (element as { bStopEventBubbling?: boolean }).bStopEventBubbling
      ) {
        return;
      }
    }
    element = findNext(event, element.getDomRef(), root);
  }
}

/** The element whose node lies around that of the one before. */
function findNext(
  event: ControlEvent,
  domRef: Element | null,
  root: Element | null,
): ControlElement | undefined {
  const parent = domRef?.parentElement;
  if (event.isMarked('fromMouseout') && containsOrEquals(parent, event.relatedTarget)) {
    return undefined;
  }
  for (let node = parent; node && node !== root; node = node.parentElement) {
    const element = node.id ? ControlElement.closestTo(node) : undefined;
    if (element) {
      return element;
    }
  }
  return undefined;
}

export default bubbleEvent;
