/**
 * Keeps the elements of top-level controls in order, among whatever else the root of their UI area
 * holds.
 */
import type { Control } from '../Control.ts';
import InvisibleRenderer from '../InvisibleRenderer.ts';
import placement from '../rendering/placement.ts';
import RenderState from '../rendering/RenderState.ts';

const contentOrder = {
  /**
   * Makes sure that the element of a control lies ahead of the next one, and answers it. A control
   * without output gets a stand-by, which its rendering replaces.
   */
  arrange(root: Element, control: Control, next: Element | null): Element {
    let element: Element | null = RenderState.getElementInPage(control);
    if (!element) {
      element = document.createElement('span');
      element.id = placement.STAND_BY + control.getId();
    }
    if (element.parentElement !== root || (next && isBehind(element, next))) {
      root.insertBefore(element, next);
    }
    return element;
  },

  /** Removes what a control has left that no longer belongs here, or that is destroyed. */
  removeFormer(root: Element, id: string): void {
    for (const prefix of ['', 'kaw-ui-destroyed-', InvisibleRenderer.PlaceholderPrefix]) {
      const element = document.getElementById(prefix + id);
      if (element?.parentElement === root) {
        element.remove();
      }
    }
  },
};

function isBehind(element: Element, other: Element): boolean {
  return !!(other.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING);
}

export default contentOrder;
