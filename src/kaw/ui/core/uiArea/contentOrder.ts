/**
 * Keeps the elements of top-level controls in order, among whatever else the root of their UI area
 * holds.
 */
import type { Control } from '../Control.ts';
import DESTROYED_PREFIX from '../element/destroyedPrefix.ts';
import FocusHandler from '../FocusHandler.ts';
import InvisibleRenderer from '../InvisibleRenderer.ts';
import placement from '../rendering/placement.ts';
import RenderState from '../rendering/RenderState.ts';

const LIVING = ['', InvisibleRenderer.PlaceholderPrefix, placement.STAND_BY];

const contentOrder = {
  /**
   * Brings the elements into the order of their controls. A control that is about to be rendered is
   * fetched from wherever it was; if it has no element yet, it gets a stand-by, which its rendering
   * replaces.
   */
  arrange(root: Element, content: Control[], due: Record<string, true>): void {
    let next: Element | null = null;
    for (const control of [...content].reverse()) {
      const isDue = due[control.getId()];
      const element = RenderState.getElementInPage(control) ?? (isDue ? getStandBy(control) : null);
      const isHere = element?.parentElement === root;
      if (!element || !(isHere || isDue)) {
        continue;
      }
      if (!isHere || (next && isBehind(element, next))) {
        insert(root, element, next);
      }
      next = element;
    }
  },

  /** Removes what former children have left, unless their places were taken again. */
  removeFormer(root: Element, ids: string[], content: Control[]): void {
    for (const id of ids) {
      const isTaken = content.some((control) => control.getId() === id);
      for (const prefix of isTaken ? [DESTROYED_PREFIX] : [DESTROYED_PREFIX, ...LIVING]) {
        const element = document.getElementById(prefix + id);
        if (element?.parentElement === root) {
          // The control may be on its way to another area.
          FocusHandler.trackFocusForPreservedElement(element);
          element.remove();
        }
      }
    }
  },
};

function getStandBy(control: Control): HTMLElement {
  const id = placement.STAND_BY + control.getId();
  const element = document.getElementById(id) ?? document.createElement('span');
  element.id = id;
  return element;
}

function isBehind(element: Element, other: Element): boolean {
  return !!(other.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING);
}

/** The document takes the focus from an element that moves. */
function insert(root: Element, element: Element, next: Element | null): void {
  const focused = document.activeElement as HTMLElement | null;
  const hasFocus = element.contains(focused);
  root.insertBefore(element, next);
  if (hasFocus) {
    focused!.focus({ preventScroll: true });
  }
}

export default contentOrder;
