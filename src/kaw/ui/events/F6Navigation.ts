/**
 * Moves the keyboard focus from one group of the page to the next: an element opens a group when it
 * is marked as one. Everything outside the groups counts as one more.
 */
import { Element as ControlElement } from '../core/Element.ts';
import Focusable from '../dom/Focusable.ts';
import createEvent, { type ControlEvent } from './ControlEvent.ts';
import PseudoEvents from './PseudoEvents.ts';

export interface NavigationSettings {
  /** Consume the key event without moving the focus. */
  skip?: boolean;
  /** The element to start from; by default the one that has the focus. */
  target?: Element | null;
  /** The element that bounds the navigation; by default the whole page. */
  scope?: Element | null;
}

const HANDLED = 'kawzt5_handledF6GroupNavigation';
const GROUP = '[data-kaw-ui-fastnavgroup="true"]';
/** Overrides every group around it; its control is told before the focus enters it. */
const CUSTOM_GROUP = '[data-kaw-ui-customfastnavgroup="true"]';

const F6Navigation = {
  /** Key of the custom data that makes an element a group. */
  fastNavigationKey: 'kaw-ui-fastnavgroup',

  handleF6GroupNavigation(event: ControlEvent, settings: NavigationSettings = {}): void {
    const { kawskipforward, kawskipback } = PseudoEvents.events;
    const isPressed = ({ aTypes, fnCheck }: typeof kawskipforward) =>
      aTypes.includes(event.type) && fnCheck(event);
    const forward = isPressed(kawskipforward);
    if (!forward && !isPressed(kawskipback)) {
      return;
    }
    if (event.isMarked(HANDLED) || event.isMarked() || event.isDefaultPrevented()) {
      return;
    }
    event.setMark(HANDLED, true);
    event.setMarked();
    event.preventDefault();

    const start = settings.target ?? getActiveElement();
    const scope = settings.scope ?? document.documentElement;
    if (settings.skip || !start || !isInside(start, scope)) {
      return;
    }
    const target = findInNeighbour(start, scope, forward);
    if (target && announce(target, start, forward)) {
      target.focus();
    }
  },
};

function getActiveElement(): Element | null {
  let active = document.activeElement;
  while (active?.shadowRoot?.activeElement) {
    active = active.shadowRoot.activeElement;
  }
  return active;
}

function isInside(element: Element, scope: Element): boolean {
  for (let node: Node | null = element; node; node = node.parentNode ?? hostOf(node)) {
    if (node === scope) {
      return true;
    }
  }
  return false;
}

function hostOf(node: Node): Element | null {
  return (node as Partial<ShadowRoot>).host ?? null;
}

/** The first tabbable element of the neighbouring group. */
function findInNeighbour(start: Element, scope: Element, forward: boolean): HTMLElement | null {
  const startGroup = getGroup(start);
  let found = Focusable.findTabbable(start, { scope, forward });
  while (found.element && !found.startOver && getGroup(found.element) === startGroup) {
    found = Focusable.findTabbable(found.element, { scope, forward });
  }

  // A jump back has met the end of the group: go on to its beginning.
  let target = found.element;
  if (target && !forward) {
    const group = getGroup(target);
    let previous = Focusable.findTabbable(target, { scope, forward });
    while (previous.element && !previous.startOver && getGroup(previous.element) === group) {
      target = previous.element;
      previous = Focusable.findTabbable(target, { scope, forward });
    }
  }
  return target;
}

function getGroup(element: Element): Element | null {
  let innermost: Element | null = null;
  let node: Element | null = element;
  while (node && node !== document.documentElement) {
    if (node.matches(CUSTOM_GROUP)) {
      return node;
    }
    if (!innermost && node.matches(GROUP)) {
      innermost = node;
    }
    node = node.assignedSlot ?? node.parentElement ?? hostOf(node.getRootNode());
  }
  return innermost;
}

/** Tells a custom group that the focus comes; answers false when it takes care of the focus itself. */
function announce(target: Element, source: Element, forward: boolean): boolean {
  const group = getGroup(target);
  const control =
    group?.matches(CUSTOM_GROUP) && group.id ? ControlElement.getElementById(group.id) : undefined;
  if (!control) {
    return true;
  }
  const event = createEvent('BeforeFastNavigationFocus', {
    target: target as HTMLElement,
    source,
    forward,
  });
  control._handleEvent(event);
  return !event.isDefaultPrevented();
}

export default F6Navigation;
