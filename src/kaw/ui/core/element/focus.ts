/** Where the focus can be, and where it goes when the element that has it can't hold it any more. */
import Device from '../../Device.ts';
import Focusable from '../../dom/Focusable.ts';
import Geometry, { type Box } from '../../dom/Geometry.ts';
import type { Element as ControlElement } from '../Element.ts';
import FocusMode, { type FocusModeValue } from '../FocusMode.ts';
import RenderingScheduler from '../RenderingScheduler.ts';

const BLOCK_LAYERS = '.kawUiBLy, .kawUiBlockLayer';

const focus = {
  canTakeFocus(node: Element): boolean {
    return Focusable.isFocusable(node);
  },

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
   * The focusable node nearest to one that is about to go: the next one, else the previous one,
   * first in the given element and then in those around it.
   */
  findNeighbour(lostNode: Element, element: ControlElement): HTMLElement | null {
    let start = lostNode;
    let container = nearestWithNode(element);

    while (container) {
      const scope = container.getDomRef()!;
      if (!scope.contains(start)) {
        return Focusable.firstFocusableDomRef(scope);
      }
      for (const forward of [true, false]) {
        const found = Focusable.findTabbable(start, { scope, forward, skipChildren: true });
        if (found.element && !found.startOver) {
          return found.element;
        }
      }
      start = scope;
      container = nearestWithNode(container.getParent());
    }
    return null;
  },

  /** Moves the focus at the moment of the mode, if by then nobody else has taken it. */
  move(target: HTMLElement, lostNode: Element, mode: FocusModeValue | undefined): void {
    const moveIfLost = () => {
      if (target.isConnected && isLost(lostNode)) {
        target.focus();
      }
    };

    if (mode === FocusMode.SYNC) {
      target.focus();
    } else if (mode === FocusMode.RENDERING_PENDING) {
      RenderingScheduler.addPrerenderingTask(moveIfLost);
    } else {
      Promise.resolve().then(moveIfLost);
    }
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

/** Components have no node, the element that shows them has. */
function nearestWithNode(element: any): ControlElement | null {
  let nearest = element;
  while (nearest && !nearest.getDomRef?.()) {
    nearest = nearest.getParent?.();
  }
  return nearest ?? null;
}

function isLost(lostNode: Element): boolean {
  const active = document.activeElement;
  return (
    !active ||
    active === document.body ||
    lostNode.contains(active) ||
    !Focusable.isFocusable(active)
  );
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
