/**
 * What a popup is placed against, or bounded by: an element of the document or of the framework, an
 * id, the window, the document, or an event. There may be nothing behind it at the moment.
 */
import Geometry from '../../dom/Geometry.ts';
import type { Element as ControlElement } from '../Element.ts';

export type PopupReference =
  ControlElement | Element | Document | Window | JQuery | JQuery.Event | string | null | undefined;

export type PopupTarget = Element | Document | Window;

/** In pixels, from the top left corner of the page. */
export interface Rectangle {
  left: number;
  top: number;
  width: number;
  height: number;
}

const POPUP_ATTRIBUTE = 'data-kaw-ui-popup';

/**
 * What the popup of a hidden content root stood beside when it closed. That was in sight then, so it is
 * in no popup that had closed before: following these never leads in a circle.
 */
const formerReferences = new WeakMap<Element, HTMLElement | null>();

const Reference = {
  /** Carried by the content root of each popup, with the popup's id. */
  POPUP_ATTRIBUTE,

  isEvent(reference: unknown): reference is JQuery.Event {
    return typeof (reference as Event | null)?.preventDefault === 'function';
  },

  isElement(target: unknown): target is HTMLElement {
    return (target as Node | null | undefined)?.nodeType === Node.ELEMENT_NODE;
  },

  /**
   * An event stands for no element. Where a popup has closed, what it was opened beside stands in for
   * all that was in it, such as the button of a menu for its items.
   */
  getDomRef(reference: PopupReference): PopupTarget | null {
    if (typeof reference === 'string') {
      return document.getElementById(reference);
    }
    if (!reference || typeof reference !== 'object' || Reference.isEvent(reference)) {
      return null;
    }
    if ('jquery' in reference) {
      return reference[0] ?? null;
    }
    const target = 'getDomRef' in reference ? reference.getDomRef() : reference;
    return findStandIn(target) ?? target;
  },

  /** The same for what has to be an element. */
  getElement(reference: PopupReference): HTMLElement | null {
    const target = Reference.getDomRef(reference);
    return Reference.isElement(target) ? target : null;
  },

  /** Called for the content root of a popup that is about to hide it. */
  remember(root: Element, reference: PopupReference): void {
    const element = Reference.getElement(reference);
    formerReferences.set(root, root.contains(element) ? null : element);
  },

  /** Nothing while the reference is not in the document. */
  getRectangle(reference: PopupReference): Rectangle | undefined {
    const target = Reference.getDomRef(reference);
    if (!target) {
      return undefined;
    }
    if (!Reference.isElement(target)) {
      return { left: 0, top: 0, ...Geometry.windowSize() };
    }
    if (!target.isConnected) {
      return undefined;
    }
    const { x, y, width, height } = Geometry.boxOf(target);
    return { left: x + window.scrollX, top: y + window.scrollY, width, height };
  },

  /** The popup in whose content the reference lies. */
  getParentPopupId(reference: PopupReference): string | undefined {
    const popup = Reference.getElement(reference)?.closest(`[${POPUP_ATTRIBUTE}]`);
    return popup?.getAttribute(POPUP_ATTRIBUTE) ?? undefined;
  },
};

function findStandIn(target: PopupTarget | null): HTMLElement | null {
  const root = Reference.isElement(target) && target.closest<HTMLElement>(`[${POPUP_ATTRIBUTE}]`);
  return root && root.style.display === 'none'
    ? Reference.getElement(formerReferences.get(root))
    : null;
}

export default Reference;
