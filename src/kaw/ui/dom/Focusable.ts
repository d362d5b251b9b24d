/**
 * Which elements of the document can take the focus, and the search for the next one. The document
 * may have no layout, so sizes say nothing here: an element is out of reach when it or anything
 * around it is not displayed.
 */
import isDisplayed from './isDisplayed.ts';

export interface TabbableSearch {
  /** Bounds the search; the scope itself is never the answer. */
  scope: Element;
  forward: boolean;
  /** The element from which the search starts is about to go, with everything inside it. */
  skipChildren?: boolean;
}

export interface TabbableResult {
  /** Null when the scope holds no other tabbable element. */
  element: HTMLElement | null;
  /** The search ran past the end of the scope and went on from its other end. */
  startOver: boolean;
}

/** Elements that can have the focus without a "tabindex". */
const NATIVE =
  'a[href], area[href], button, input:not([type="hidden"]), select, textarea, summary, iframe, ' +
  'audio[controls], video[controls], [contenteditable]:not([contenteditable="false"])';
const CANDIDATES = `[tabindex], ${NATIVE}`;

const Focusable = {
  isFocusable(node: Node | null | undefined): boolean {
    return isElement(node) && canTakeFocus(node) && isDisplayed(node);
  },

  /** Focusable, and reachable with the Tab key. */
  isTabbable(node: Node | null | undefined): boolean {
    return isElement(node) && isTabStop(node) && isDisplayed(node);
  },

  firstFocusableDomRef(container: Element | null | undefined): HTMLElement | null {
    return findInside(container, (list) => list.find(Focusable.isFocusable));
  },

  lastFocusableDomRef(container: Element | null | undefined): HTMLElement | null {
    return findInside(container, (list) => list.reverse().find(Focusable.isFocusable));
  },

  /**
   * The next or the previous tabbable element in the order of the document. A search that starts
   * over ends at the start itself.
   */
  findTabbable(start: Node, { scope, forward, skipChildren }: TabbableSearch): TabbableResult {
    const accept = (element: Element) =>
      !(skipChildren && start.contains(element)) && Focusable.isTabbable(element);

    const next = search(scope, start, forward, accept);
    if (next) {
      return { element: next, startOver: false };
    }
    const otherEnd = forward ? scope : lastDescendant(scope);
    const element =
      otherEnd !== scope && accept(otherEnd)
        ? (otherEnd as HTMLElement)
        : search(scope, otherEnd, forward, accept);
    return { element, startOver: true };
  },
};

/** The first accepted element of the scope after (or before) a node. */
function search(
  scope: Element,
  from: Node,
  forward: boolean,
  accept: (element: Element) => boolean,
): HTMLElement | null {
  const walker = document.createTreeWalker(scope, NodeFilter.SHOW_ELEMENT);
  walker.currentNode = from;
  const step = () => (forward ? walker.nextNode() : walker.previousNode()) as HTMLElement | null;

  for (let element = step(); element && element !== scope; element = step()) {
    if (accept(element)) {
      return element;
    }
  }
  return null;
}

function lastDescendant(scope: Element): Element {
  let last = scope;
  while (last.lastElementChild) {
    last = last.lastElementChild;
  }
  return last;
}

function isElement(node: Node | null | undefined): node is HTMLElement {
  return node?.nodeType === Node.ELEMENT_NODE;
}

function findInside(
  container: Element | null | undefined,
  find: (candidates: HTMLElement[]) => HTMLElement | undefined,
): HTMLElement | null {
  if (!container) {
    return null;
  }
  return find(Array.from(container.querySelectorAll<HTMLElement>(CANDIDATES))) ?? null;
}

function canTakeFocus(element: HTMLElement): boolean {
  return element.matches(CANDIDATES) && !element.matches(':disabled');
}

function isTabStop(element: HTMLElement): boolean {
  const tabIndex = element.getAttribute('tabindex');
  return canTakeFocus(element) && !(tabIndex !== null && Number.parseInt(tabIndex, 10) < 0);
}

export default Focusable;
