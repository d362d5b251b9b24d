/** Where the focus can be, and where it goes when the element that has it can't hold it any more. */
import type { ManagedObject } from '../../base/ManagedObject.ts';
import Device from '../../Device.ts';
import Focusable from '../../dom/Focusable.ts';
import focusWithoutKeyboard from '../../dom/focusWithoutKeyboard.ts';
import Geometry, { type Box } from '../../dom/Geometry.ts';
import opensKeyboard from '../../dom/opensKeyboard.ts';
import type { Element as ControlElement } from '../Element.ts';
import ElementRegistry from '../ElementRegistry.ts';
import FocusMode, { type FocusModeValue } from '../FocusMode.ts';
import Reference from '../popup/Reference.ts';
import RenderingScheduler from '../RenderingScheduler.ts';
import focusedElement from './focusedElement.ts';

interface LostFocus {
  /** The control that can't hold the focus. */
  lost: ControlElement | null | undefined;
  /** The node to leave with everything in it, if that is more than the control. */
  area?: Element | null;
  element: ControlElement;
  mode?: FocusModeValue;
}

/** Controls can be, and components and areas around them can't. */
type MayBeDisabled = ManagedObject & { getVisible?(): boolean; getEnabled?(): boolean };

const BLOCK_LAYERS = '.kawUiBLy, .kawUiBlockLayer';
/** Sends the focus on to the other end of its popup. */
const SENTINEL = '.kawUiSkipFocusFail';

/** The field that is locked or hidden under who is typing there, until the document has followed. */
let cutShort: Element | null = null;

const focus = {
  canTakeFocus(node: Element): boolean {
    return Focusable.isFocusable(node);
  },

  isLeaving,

  /** Gives the focus to the node. Safari scrolls it into view whatever the options say. */
  give(node: HTMLElement, options: FocusOptions): void {
    if (!options.preventScroll || !Device.browser.safari) {
      node.focus(options);
      return;
    }
    const positions = scrollPositions(node);
    node.focus();
    setTimeout(() => {
      for (const { ancestor, left, top } of positions) {
        ancestor.scrollLeft = left;
        ancestor.scrollTop = top;
      }
    }, 0);
  },

  /**
   * Gives the focus to somebody near a control that can't hold it, in or around the given element.
   * The mode says when; nothing happens if by then somebody else has moved the focus. The page stays
   * where it is, as the neighbour can be far away. An on-screen keyboard comes for nobody, and stays for
   * who is typing. The rest of a text that was cut short is for nobody else: it could go to another record.
   */
  passOn({ lost, area, element, mode }: LostFocus): void {
    const lostNode = area ?? lost?.getDomRef();
    const neighbour = lostNode && findNeighbour(lostNode, element);
    if (!neighbour) {
      return;
    }
    const before = document.activeElement;
    const isTyping = opensKeyboard(before);
    const giveTo = (node: HTMLElement) => {
      const giveFocus = () => node.focus({ preventScroll: true });
      if (before === cutShort) {
        kaw.ui.require('kaw/ui/core/FocusHandler')?.release();
      } else if (isTyping) {
        giveFocus();
      } else {
        focusWithoutKeyboard(node, giveFocus);
      }
    };
    if (mode === FocusMode.SYNC) {
      giveTo(neighbour);
      return;
    }

    const passOnLater = () => {
      const isMoved = document.activeElement !== before && hasFocus();
      if (!isMoved && !isReplaced(lost)) {
        // others may have followed the lost control meanwhile
        const current = lostNode.isConnected ? findNeighbour(lostNode, element) : neighbour;
        if (current) {
          giveTo(current);
        }
      }
    };
    if (mode === FocusMode.RENDERING_PENDING) {
      RenderingScheduler.addPrerenderingTask(passOnLater);
    } else {
      Promise.resolve().then(passOnLater);
    }
  },

  /** To be called before a field goes in which somebody has begun a text. */
  cutShort(): void {
    cutShort = document.activeElement;
    RenderingScheduler.addPostrenderingTask(() => {
      cutShort = null;
    });
  },

  /**
   * Whether the node is to be seen in the window and not below a block layer. Where the document
   * has no layout, every node counts as seen.
   */
  isWithinReach(node: Element): boolean {
    const boxes: Box[] = [];
    for (let around: Element | null = node; around; around = parentOf(around)) {
      boxes.push(Geometry.boxOf(around));
    }
    if (boxes.every(({ width, height }) => !width && !height)) {
      return true;
    }

    const visible = boxes.map(withinWindow).find((box) => box.width > 0 && box.height > 0);
    return !!visible && !isBlocked(node, visible);
  },
};
export default focus;

/**
 * The focusable node nearest to one that is about to go: the next one, else the previous one, first
 * in the given element and then in those around it.
 */
function findNeighbour(lostNode: Element, element: ControlElement): HTMLElement | null {
  const { activeElement } = document;
  const peer = lostNode.contains(activeElement) && findPeer(lostNode as HTMLElement);
  if (peer) {
    // a text or an arrow key would change the next record
    const isField = !!focusedElement(activeElement)?._finishTyping;
    return activeElement === lostNode || isField
      ? peer
      : findCounterpart(activeElement!, lostNode, peer);
  }
  let start = lostNode;
  let container = nearestWithNode(element);

  while (container) {
    const scope = container.getDomRef()!;
    if (!scope.contains(start)) {
      const first = Focusable.firstFocusableDomRef(scope);
      if (!first || !isLeaving(first)) {
        return first;
      }
      start = first;
    }
    const found = findStaying(start, scope, true) ?? findStaying(start, scope, false);
    if (found) {
      return found;
    }
    // a popup goes on hearing keys, and does not close as if the user had left it
    if (scope.hasAttribute(Reference.POPUP_ATTRIBUTE) && Focusable.isFocusable(scope)) {
      return scope;
    }
    start = scope;
    container = nearestWithNode(container.getParent());
  }
  return null;
}

/**
 * The node beside a row or the like, among which arrow keys move. None of them need be a Tab stop, and
 * the next Tab stop would be a control inside the neighbour.
 */
function findPeer(lostNode: HTMLElement): HTMLElement | undefined {
  const role = lostNode.getAttribute('role');
  const peers = [...(lostNode.parentElement?.children ?? [])] as HTMLElement[];
  const index = peers.indexOf(lostNode);
  return role && lostNode.tabIndex < 0
    ? [...peers.slice(index + 1), ...peers.slice(0, index).reverse()].find(
        (node) =>
          node.getAttribute('role') === role && Focusable.isFocusable(node) && !isLeaving(node),
      )
    : undefined;
}

/**
 * What stands in the peer where the node stands in its own row. Who presses "Delete" in one row after the other
 * would press the first button of the next one.
 */
function findCounterpart(node: Element, row: Element, peer: HTMLElement): HTMLElement {
  const [own, others] = [row, peer].map((each) =>
    [...each.querySelectorAll<HTMLElement>('*')].filter(Focusable.isTabbable),
  );
  const isAlike = own.length === others.length;
  return (isAlike && others[own.indexOf(node as HTMLElement)]) || peer;
}

/** The next tabbable node in that direction whose control stays as it is. */
function findStaying(start: Element, scope: Element, forward: boolean): HTMLElement | null {
  let from = start;
  for (;;) {
    const found = Focusable.findTabbable(from, { scope, forward, skipChildren: true });
    if (!found.element || found.startOver) {
      return null;
    }
    if (!isLeaving(found.element) && !found.element.matches(SENTINEL)) {
      return found.element;
    }
    from = found.element;
  }
}

/** The next rendering takes the node away, or disables it, with its control or one around it. */
function isLeaving(node: Element): boolean {
  const owner = node.closest('[data-kaw-ui]');
  let control: MayBeDisabled | null | undefined = owner && ElementRegistry.get(owner.id);
  while (control) {
    if (control.getVisible?.() === false || control.getEnabled?.() === false) {
      return true;
    }
    control = control.getParent?.();
  }
  return false;
}

/** A new control with the same id gets the focus when it is rendered. */
function isReplaced(control: ControlElement | null | undefined): boolean {
  return !!control?.isDestroyed() && !!ElementRegistry.get(control.getId());
}

/** Components have no node, the element that shows them has. */
// biome-ignore lint/suspicious/noExplicitAny: asked for members that only some of them have
function nearestWithNode(element: any): ControlElement | null {
  let nearest = element;
  while (nearest && !nearest.getDomRef?.()) {
    nearest = nearest.getParent?.();
  }
  return nearest ?? null;
}

/** The body has it when nobody else does. */
function hasFocus(): boolean {
  const { activeElement, body } = document;
  return activeElement !== body && Focusable.isFocusable(activeElement);
}

function parentOf(node: Element): Element | null {
  return (
    node.assignedSlot ??
    node.parentElement ??
    (node.parentNode as Partial<ShadowRoot>)?.host ??
    null
  );
}

function withinWindow({ x, y, width, height }: Box): Box {
  const size = Geometry.windowSize();
  const left = Math.max(0, x);
  const top = Math.max(0, y);
  return {
    x: left,
    y: top,
    width: Math.min(size.width, x + width) - left,
    height: Math.min(size.height, y + height) - top,
  };
}

/** What lies on top at the centre of the visible area comes first. */
function isBlocked(node: Element, { x, y, width, height }: Box): boolean {
  const stack =
    document.elementsFromPoint?.(Math.floor(x + width / 2), Math.floor(y + height / 2)) ?? [];
  const first = stack.find((entry) => entry.matches(BLOCK_LAYERS) || entry.contains(node));
  return !!first?.matches(BLOCK_LAYERS);
}

function scrollPositions(node: Element): { ancestor: Element; left: number; top: number }[] {
  const positions = [];
  for (let ancestor = parentOf(node); ancestor; ancestor = parentOf(ancestor)) {
    const { scrollLeft: left, scrollTop: top, scrollWidth, scrollHeight } = ancestor;
    if (scrollWidth > ancestor.clientWidth || scrollHeight > ancestor.clientHeight) {
      positions.push({ ancestor, left, top });
    }
  }
  return positions;
}
