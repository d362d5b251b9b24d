/**
 * Keeps elements that must survive while the document around them is written anew. They wait in a
 * hidden area until a renderer or the patcher takes them back by their id, or their owner is
 * destroyed. An element is kept when it carries a mark with the id of its owner.
 */
import assert from '../../../base/assert.ts';
import jQuery from '../../dom/jQuery.ts';
import Measurement from '../../performance/Measurement.ts';
import type { Control } from '../Control.ts';
import { Element as ControlElement } from '../Element.ts';
import FocusHandler from '../FocusHandler.ts';

export type PreserveListener = (event: { domNode: Element }) => void;

const MARK = 'data-kaw-ui-preserve';
/** What lies inside such an element is not looked at. */
const WALK_STOP = 'data-kaw-ui-preserve-stop';
const AREA_ID = 'kaw-ui-preserve';
const STATIC_AREA_ID = 'kaw-ui-static';

const listeners: { listener: PreserveListener; context: object }[] = [];

const PreservedContent = {
  /**
   * Moves the elements to keep out of the root. With `preserveIds` every element that has an id is
   * kept. What belongs to the control that is about to be rendered again stays where it is.
   */
  preserveContent(
    root: Element,
    preserveRoot = false,
    preserveIds = false,
    control?: Control | null,
  ): void {
    assert(root?.nodeType === Node.ELEMENT_NODE, 'oRootNode must be a DOM element');
    for (const { listener, context } of [...listeners]) {
      listener.call(context, { domNode: root });
    }

    const staticArea = document.getElementById(STATIC_AREA_ID);
    const walk = { area: getOrCreateArea(), staticArea, preserveIds, control };
    const describe = () => ({
      id: `${root.id}---preserveContent`,
      info: `preserveContent for ${root.id}`,
      categories: ['rendering', 'preserve'],
    });
    Measurement.run(describe, () =>
      preserveRoot ? visit(root, walk) : visitFrom(root.firstElementChild, walk),
    );
  },

  isPreservedContent(element: Element | null | undefined): boolean {
    return !!element && !!getArea()?.contains(element);
  },

  /** Whether the element lies inside one that is kept. */
  isPartOfPreserved(element: Element | null | undefined): boolean {
    const parent = element?.parentElement;
    return parent !== getArea() && PreservedContent.isPreservedContent(parent);
  },

  findPreservedContent(id: string): JQuery {
    const area = getArea();
    if (!area?.firstElementChild) {
      return jQuery<HTMLElement>([]);
    }
    const kept = Array.from(area.querySelectorAll<HTMLElement>(`[${MARK}]`));
    return jQuery(kept.filter((element) => element.getAttribute(MARK) === id));
  },

  markPreservableContent(elements: JQuery, id: string): void {
    elements.attr(MARK, id);
  },

  /** The listener is called before anything is moved out of an element. */
  attachPreserveListener(listener: PreserveListener, context: object): void {
    listeners.push({ listener, context });
  },

  detachPreserveListener(listener: PreserveListener, context: object): void {
    const index = listeners.findIndex(
      (entry) => entry.listener === listener && entry.context === context,
    );
    if (index >= 0) {
      listeners.splice(index, 1);
    }
  },
};

interface Walk {
  area: HTMLElement;
  staticArea: HTMLElement | null;
  preserveIds: boolean;
  control?: Control | null | undefined;
}

/** Every rendering walks all its old elements, so each is asked as little as can be. */
function visit(element: Element, walk: Walk): void {
  if (element === walk.area || element === walk.staticArea) {
    return;
  }

  const ownerId = element.getAttribute(MARK);
  if (ownerId !== null) {
    if (walk.control && isRenderedWith(walk.control, ownerId, element)) {
      return;
    }
    move(element, walk);
  } else if (walk.preserveIds && element.id) {
    element.setAttribute(MARK, element.id);
    move(element, walk);
    return;
  }

  // Kept elements inside a kept element are moved on their own: their owners may differ.
  const first = element.firstElementChild;
  if (first && !element.hasAttribute(WALK_STOP)) {
    visitFrom(first, walk);
  }
}

/** The element and the siblings after it. */
function visitFrom(first: Element | null, walk: Walk): void {
  let next: Element | null = null;
  for (let child = first; child; child = next) {
    next = child.nextElementSibling;
    visit(child, walk);
  }
}

function move(element: Element, { area }: Walk): void {
  FocusHandler.trackFocusForPreservedElement(element);
  area.append(element);
}

/** Whether the owner of a kept element is written together with the control, in the same place. */
function isRenderedWith(control: Control, ownerId: string, element: Element): boolean {
  const owner = ControlElement.getElementById<Control>(ownerId);
  if (!owner || owner === control) {
    return owner === control;
  }
  if (owner.getVisible?.() === false) {
    return false;
  }
  for (let ancestor = getContainer(owner); ancestor; ancestor = getContainer(ancestor)) {
    if (ancestor.isA('kaw.ui.core.Control')) {
      const domRef = ancestor.getDomRef();
      if (!ancestor.getVisible() || (domRef && !domRef.contains(element))) {
        return false;
      }
    }
    if (ancestor === control) {
      return true;
    }
  }
  return false;
}

/** The parent. A component counts as the child of the control that shows it. */
// biome-ignore lint/suspicious/noExplicitAny: asked for members that only some of them have
function getContainer(object: any): any {
  return object.isA('kaw.ui.core.Component') ? object.oContainer : object.getParent();
}

function getArea(): HTMLElement | null {
  return document.getElementById(AREA_ID);
}

function getOrCreateArea(): HTMLElement {
  let area = getArea();
  if (!area) {
    area = document.createElement('div');
    area.id = AREA_ID;
    area.setAttribute('aria-hidden', 'true');
    area.className = 'kawUiHidden kawUiForcedHidden';
    area.style.cssText = 'width: 0; height: 0; overflow: hidden;';
    document.body.append(area);
  }
  return area;
}

export default PreservedContent;
