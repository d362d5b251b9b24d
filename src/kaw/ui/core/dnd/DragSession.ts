import createEvent, { type ControlEvent } from '../../events/ControlEvent.ts';
import { Element } from '../Element.ts';
import type { DragDropBase } from './DragDropBase.ts';
import type { DropInfo } from './DropInfo.ts';

/** On the node of the element at which a drop would land, with its edge for one beside it. */
const INDICATOR = 'data-kaw-ui-drop';
const EDGES = {
  Vertical: { On: 'on', Before: 'top', After: 'bottom' },
  Horizontal: { On: 'on', Before: 'left', After: 'right' },
};
/** Milliseconds over one element until it gets "longdragover". */
const LONG_DRAG = 1000;

/** One drag of an element, from its start until it is dropped or given up. */
export class DragSession {
  readonly groups: string[];
  private readonly _dragged: Element;
  private _marked: HTMLElement | undefined;
  private _hover: { source: Element | null | undefined; timer: number } | undefined;

  constructor(dragged: Element, groups: string[]) {
    this._dragged = dragged;
    this.groups = groups;
  }

  /** Nothing where no configuration lets the source of the event, or what is around it, be dragged. */
  static start(event: ControlEvent): DragSession | undefined {
    for (const element of elementsAround(event)) {
      const configs = configsFor(element).filter((config) => config.isDraggable(element));
      if (configs.length > 0) {
        const groups = configs.map((config) => config.getGroupName());
        return new DragSession(element, groups);
      }
    }
    return undefined;
  }

  getDragControl(): Element {
    return this._dragged;
  }

  /** Preventing the default is how a document allows a drop. */
  moveOver(event: ControlEvent): void {
    const target = this._findTarget(event);

    this._unmark();
    this._watchHover(event);
    if (target) {
      event.preventDefault();
      this._marked = target.node;
      const edge = EDGES[target.config.getDropLayout()][target.dropPosition];
      target.node.setAttribute(INDICATOR, edge);
    }
  }

  /** The pointer is told to enter a node before it is told to leave the one before. */
  moveOut({ relatedTarget = null }: ControlEvent): void {
    if (!this._marked?.contains(relatedTarget)) {
      this.leave();
    }
  }

  leave(): void {
    this._unmark();
    window.clearTimeout(this._hover?.timer);
    this._hover = undefined;
  }

  drop(event: ControlEvent): void {
    const target = this._findTarget(event);

    this.leave();
    if (target && !this._dragged.isDestroyed()) {
      const { config, droppedControl, dropPosition } = target;
      event.preventDefault();
      config.fireDrop({ draggedControl: this._dragged, droppedControl, dropPosition });
    }
  }

  private _findTarget(event: ControlEvent) {
    for (const element of elementsAround(event)) {
      const node = element.getDomRef();
      const config = configsFor(element).find((each): each is DropInfo =>
        each.isDroppable(element, this),
      );
      if (config && node) {
        const dropPosition = config._getPositionIn(node, event);
        return { config, node, droppedControl: element, dropPosition };
      }
    }
    return undefined;
  }

  private _watchHover(event: ControlEvent): void {
    const { srcControl, target } = event;
    if (this._hover?.source === srcControl) {
      return;
    }
    const tell = () => {
      const long = createEvent('longdragover', { srcControl, target, dragSession: this });
      for (const element of elementsAround(long)) {
        element._handleEvent(long);
      }
    };
    window.clearTimeout(this._hover?.timer);
    this._hover = { source: srcControl, timer: window.setTimeout(tell, LONG_DRAG) };
  }

  private _unmark(): void {
    this._marked?.removeAttribute(INDICATOR);
    this._marked = undefined;
  }
}

export default DragSession;

/** From the source of an event outwards, as the document nests them. The pop-in of a row counts as the row. */
function elementsAround({ srcControl }: ControlEvent): Element[] {
  const closest = (node: HTMLElement | null | undefined) => Element.closestTo(node, true);
  const elements: Element[] = [];
  let element = closest(srcControl?.getDomRef());
  while (element) {
    elements.push(element);
    element = closest(element.getDomRef()?.parentElement);
  }
  return elements;
}

function configsFor(element: Element): DragDropBase[] {
  const parent = element.getParent();
  const ofParent = parent instanceof Element ? parent.getDragDropConfig() : [];
  return [...element.getDragDropConfig(), ...ofParent];
}
