/*
 * Translates mouse events on the chart's root into presses, clicks, hovers and lassos. A press
 * leads from "hover" to "unknown", the first real move from there to "lasso", and a release or
 * leaving the chart back to "hover". Which event a move or a release becomes depends on that
 * status, and everything goes out through `_fire`, which adds the point, the target and the
 * selection key.
 */
import type { Point } from '../../chart/components/contracts.ts';
import pointerInUse from '../../framework/common/util/pointerInUse.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import BaseMonitor from './BaseMonitor.ts';
import type { InputData, InputName } from './contract.ts';

/** What the mouse does: it is over the chart, its button has gone down, or it draws. */
type Status = 'hover' | 'unknown' | 'lasso';

const MAC = /Mac/;

/**
 * The monitor of the mouse. Whoever moves it with the button down draws a lasso; whether that selects
 * is for the behaviours to say.
 */
export class MouseMonitor extends BaseMonitor {
  private _status: Status = 'hover';
  /**
   * Set from the press until the release or until the mouse leaves, which is as long as the status
   * is not "hover".
   */
  private _pressed?: { point: Point; target: Element };

  constructor() {
    super([
      ...(['click', 'hover', 'contextmenu', 'lassostart', 'lassomove', 'lassoend'] as const),
      ...(['mousedown', 'mouseup', 'mouseover', 'mouseout', 'mouseleave'] as const),
    ]);
  }

  registerEvent(root: NodeSelection): void {
    this._root = root;
    // Captured, so that the press is noted before listeners on the elements inside the chart run.
    this._listenToMouse('mousedown', (event) => this._press(event), true);
    this._listenToMouse('mousemove', (event) => this._move(event));
    this._listenToMouse('mouseup', (event) => this._release(event));
    this._listenToMouse('mouseleave', (event) => this._leave(event));
    this._listenToMouse('mouseover', (event) => this._fire('mouseover', event));
    this._listenToMouse('mouseout', (event) => this._fire('mouseout', event));
    // The page coordinates replace the window's, because `_fire` spreads the additional data last.
    this._listenToMouse('contextmenu', (event) =>
      this._fire('contextmenu', event, {
        point: { x: event.pageX, y: event.pageY },
        button: event.button,
      }),
    );
    // a drag neither moves a picture nor selects texts
    for (const type of ['dragstart', 'selectstart']) {
      this._listen(type, (event) => event.preventDefault());
    }
  }

  /** Browsers make a mouse of each finger, too. */
  private _listenToMouse(
    type: string,
    react: (event: MouseEvent) => void,
    isCaptured?: boolean,
  ): void {
    this._listen<MouseEvent>(
      type,
      (event) => {
        if (!pointerInUse.isFinger()) {
          react(event);
        }
      },
      isCaptured,
    );
  }

  private _press(event: MouseEvent): void {
    if (event.button === 0) {
      // a dialog, for one, keeps the release of the button from the chart
      if (this._status === 'lasso') {
        this._fire('lassoend', event, { isCancelled: true });
      }
      this._pressed = { point: pointOf(event), target: event.target as Element };
      this._status = 'unknown';
      this._fire('mousedown', event);
    }
  }

  private _move(event: MouseEvent): void {
    const [start, present] = [this._pressed?.point, pointOf(event)];

    // A mousemove may come without any movement, and must not turn a press into a lasso. Without a
    // press `start` is undefined and the comparison fails, so hovering goes on.
    if (start?.x === present.x && start.y === present.y) {
      return;
    }
    if (this._status === 'hover') {
      this._fire('hover', event);
      return;
    }
    if (this._status === 'unknown') {
      this._status = 'lasso';
      // The lasso starts where the button went down, not where the move was noticed: after a press
      // at (40, 60) and a move to (45, 60), lassostart has (40, 60) and the lassomove right after
      // it (45, 60).
      this._fire('lassostart', event, this._pressed);
    }
    this._fire('lassomove', event);
  }

  private _release(event: MouseEvent): void {
    // Both are read before the reset clears them.
    const [status, start] = [this._status, this._pressed?.point];

    this._reset();
    this._fire('mouseup', event, { button: event.button });
    // A lasso never ends in a click, however short it was. Nor does a release whose press was not
    // noted here, though its mouseup is sent.
    if (status === 'lasso') {
      this._fire('lassoend', event);
      this._fire('mouseover', event);
    } else if (this._isClick(start, pointOf(event))) {
      this._fire('click', event);
    }
  }

  private _leave(event: MouseEvent): void {
    // Unlike the lasso that a new press finds still open, this one ends without being marked as
    // cancelled.
    const isDrawing = this._status === 'lasso';

    this._reset();
    if (isDrawing) {
      this._fire('lassoend', event);
    }
    this._fire('mouseleave', event);
  }

  private _reset(): void {
    this._status = 'hover';
    this._pressed = undefined;
  }

  private _fire(name: InputName, event: MouseEvent, more?: InputData): void {
    // On a Mac the command key adds to a selection, as Ctrl with a click opens the context menu
    // there.
    const ctrlKey = MAC.test(navigator.userAgent) ? event.metaKey : event.ctrlKey;

    this._send(name, {
      point: pointOf(event),
      target: event.target as Element,
      ctrlKey,
      ...more,
    });
  }
}

function pointOf({ clientX, clientY }: MouseEvent): Point {
  return { x: clientX, y: clientY };
}

export default MouseMonitor;
