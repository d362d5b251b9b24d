import Localization from '../../../../base/i18n/Localization.ts';
import { Element as UIElement } from '../../../../ui/core/Element.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import Keys from '../../../../ui/events/KeyCodeTable.ts';
import type { ProcessFlow } from '../ProcessFlow.ts';
import { ProcessFlowConnection } from '../ProcessFlowConnection.ts';
import { ProcessFlowConnectionLabel } from '../ProcessFlowConnectionLabel.ts';
import { ProcessFlowNode } from '../ProcessFlowNode.ts';
import tabPast from '../util/tabPast.ts';

/** What keys lead to. */
export type Stop = ProcessFlowNode | ProcessFlowConnectionLabel;

interface Place {
  row: number;
  column: number;
}

const PAGE = 5;
const ARROWS: Readonly<Record<number, readonly [rows: number, columns: number]>> = {
  [Keys.ARROW_UP]: [-1, 0],
  [Keys.ARROW_DOWN]: [1, 0],
  [Keys.ARROW_LEFT]: [0, -1],
  [Keys.ARROW_RIGHT]: [0, 1],
};

/** Leads the focus through the nodes and labels of a process flow by keys. One of them has it at a time. */
export class FlowNavigation {
  /** That which has or last had the focus. */
  last: Stop | null = null;
  private readonly _flow: ProcessFlow;
  private _holdsFocus = false;
  private _focused: Stop | null = null;

  constructor(flow: ProcessFlow) {
    this._flow = flow;
  }

  /** Answers whether the key is one for going somewhere. */
  go(event: ControlEvent): boolean {
    const key = event.which ?? event.keyCode;
    const stops = this._stops();
    const from = stops.find(({ stop }) => stop === this.last) ?? stops[0];
    const target = from && this._targetOf(key!, event, stops, from);
    if (target === undefined) {
      return false;
    }
    this.moveTo(target?.stop);
    return true;
  }

  moveTo(stop: Stop | null | undefined): void {
    if (stop) {
      this.change(this.last, stop);
    }
  }

  /** Both show which of them has the focus. */
  change(previous: Stop | null, next: Stop | null): void {
    if (previous && previous !== next) {
      this.release(previous);
    }
    if (next) {
      this.last = next;
      next._setNavigationFocus(true);
      next.invalidate();
      const target = focusElementOf(next);
      if (!target?.contains(document.activeElement)) {
        target?.focus({ preventScroll: true });
      }
      if (target) {
        this._flow._scrolling.reveal(target);
      }
    }
  }

  release(stop: Stop | null = this.last): void {
    if (stop?._getNavigationFocus()) {
      stop._setNavigationFocus(false);
      stop.invalidate();
    }
  }

  /**
   * Before the flow is drawn anew, and after that: a label is then another element, and the cell that has
   * the focus may hold another node.
   */
  noteFocus(): void {
    this._holdsFocus = this._containsFocus();
    this._focused = this.find(document.activeElement);
  }

  restoreFocus(): void {
    const isLost =
      !this._containsFocus() ||
      (this._focused === this.last && this.find(document.activeElement) !== this.last);
    if (this._holdsFocus && isLost && this.last?.getDomRef()) {
      this.change(null, this.last);
    }
  }

  private _containsFocus(): boolean {
    return !!this._flow.getDomRef()?.contains(document.activeElement);
  }

  /** The node or label that an event is about. */
  find(target: EventTarget | null | undefined): Stop | null {
    const element = target as Element | null;
    const inside = element?.matches?.('td') ? element.firstElementChild : element;
    for (let one = UIElement.closestTo(inside); one; one = one.getParent() as UIElement) {
      if (one instanceof ProcessFlowNode || one instanceof ProcessFlowConnectionLabel) {
        return one;
      }
      if (one instanceof ProcessFlowConnection) {
        return one._getReachableLabel() ?? null;
      }
    }
    return null;
  }

  /** Labels are buttons, and tell of their presses themselves. */
  isOnLabel({ target }: ControlEvent): boolean {
    return this.find(target) instanceof ProcessFlowConnectionLabel;
  }

  /** What an application shows in a node, such as a field, keeps its keys. */
  isInContent({ target }: ControlEvent): boolean {
    const node = this.find(target);
    return node instanceof ProcessFlowNode && target !== node.getDomRef()?.parentElement;
  }

  first(): Stop | null {
    return this._stops()[0]?.stop ?? null;
  }

  /** Where the focus is or comes back to, as from a dialog. */
  getFocusElement(): HTMLElement | null {
    return focusElementOf(this.last) ?? focusElementOf(this.first());
  }

  /** The Tab key leads out of the flow, though each of its stops can take the focus. */
  leave(isForward: boolean): void {
    this.release();
    tabPast(this._flow.getDomRef(), isForward);
  }

  private _targetOf(
    key: number,
    event: ControlEvent,
    stops: readonly (Place & { stop: Stop })[],
    from: Place,
  ): (Place & { stop: Stop }) | null | undefined {
    const inRow = stops.filter(({ row }) => row === from.row);
    switch (key) {
      case Keys.HOME:
        return (event.ctrlKey ? stops : inRow)[0];
      case Keys.END:
        return (event.ctrlKey ? stops : inRow).at(-1);
      case Keys.PAGE_UP:
        return step(stops, from, event.altKey ? [0, -1] : [-1, 0], PAGE);
      case Keys.PAGE_DOWN:
        return step(stops, from, event.altKey ? [0, 1] : [1, 0], PAGE);
    }
    const arrow = ARROWS[key];
    return arrow && step(stops, from, [arrow[0], arrow[1] * (Localization.getRTL() ? -1 : 1)], 1);
  }

  private _stops(): (Place & { stop: Stop })[] {
    return (this._flow._internalCalcMatrix ?? []).flatMap((cells, row) =>
      cells.flatMap((cell, column) => {
        const stop = cell instanceof ProcessFlowConnection ? cell._getReachableLabel() : cell;
        return stop ? { row, column, stop } : [];
      }),
    );
  }
}
export default FlowNavigation;

/** That of a node is the cell around it. */
function focusElementOf(stop: Stop | null): HTMLElement | null {
  const element = stop?.getDomRef() as HTMLElement | null | undefined;
  return (stop instanceof ProcessFlowNode ? element?.parentElement : element) ?? null;
}

/** So many rows up or down, to the nearest column; or so many stops along the row. Null where it ends. */
function step<One extends Place>(
  stops: readonly One[],
  from: Place,
  [rows, columns]: readonly number[],
  count: number,
): One | null {
  if (columns !== 0) {
    const ahead = stops.filter(
      ({ row, column }) => row === from.row && (column - from.column) * columns > 0,
    );
    const ordered = columns > 0 ? ahead : ahead.toReversed();
    return ordered[Math.min(count, ordered.length) - 1] ?? null;
  }
  const ahead = [...new Set(stops.map(({ row }) => row))].filter(
    (row) => (row - from.row) * rows > 0,
  );
  const ordered = rows > 0 ? ahead : ahead.toReversed();
  const target = ordered[Math.min(count, ordered.length) - 1];
  const distance = ({ column }: One) => Math.abs(column - from.column);
  return (
    stops.filter(({ row }) => row === target).toSorted((a, b) => distance(a) - distance(b))[0] ??
    null
  );
}
