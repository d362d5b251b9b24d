/*
 * Turns native mouse, wheel, key and blur events on a chart's root and its container into the
 * logical events that handlers know. One optional press is the state of it all: mousedown creates
 * it, the first move far enough away gives it a gesture, and mouseup or mouseleave ends it. So a
 * held button yields either down, up, click, or down, up, then the start, moves and end of a lasso
 * or drag. Everything leaves through one method that fills in point, target and modifier.
 */
import type Selection from '../common/svg/Selection.ts';
import pointerInUse from '../common/util/pointerInUse.ts';
import UADetector from '../common/util/UADetector.ts';
import BaseMonitor, { type Switches } from './BaseMonitor.ts';
import type { InputEventName, KeyEventName, Point } from './events.ts';
import inputEventTypes from './inputEventTypes.ts';
import pathOf from './pathOf.ts';

/** A held button: where it went down, and what it has become by moving. */
interface Press {
  point: Point;
  target: Element;
  path: readonly Element[];
  gesture?: 'lasso' | 'drag';
}

/**
 * Mouse fields are optional because key and blur events take the same way out.
 */
type Input = Event & Partial<MouseEvent> & { wheelDelta?: number };

/**
 * Keyed by `keyCode`. Plus and minus have two codes each, and both give the same name.
 */
const KEYS: Readonly<Record<number, KeyEventName>> = {
  9: 'tab',
  13: 'enter',
  32: 'space',
  37: 'leftarrow',
  38: 'uparrow',
  39: 'rightarrow',
  40: 'downarrow',
  107: 'plus',
  187: 'plus',
  109: 'minus',
  189: 'minus',
};
/**
 * Firefox reports codes of its own for plus and minus; the spread keeps all the others.
 */
const FIREFOX_KEYS: typeof KEYS = { ...KEYS, 61: 'plus', 173: 'minus' };

/**
 * Firefox's extra codes bring no new names, so the values of `KEYS` cover both tables.
 */
const SWITCHES: Switches = {
  enableClick: ['click'],
  enableHover: ['hover'],
  enableDown: ['down'],
  enableUp: ['up'],
  enableLasso: ['lassostart', 'lassomove', 'lassoend'],
  enableDrag: ['dragstart', 'dragmove', 'dragend'],
  enableWheelmove: ['wheelmove'],
  enableBlur: ['blur'],
  enableKeyboard: Object.values(KEYS),
};

/** A press on one of these drags; anywhere else it draws a lasso. */
const DRAGGED = '.v-m-legendGroup, .v-m-scrollbarThumb, .v-m-scrollbarTrack';

/** The monitor of mouse, wheel and keys. A press becomes a click, or by moving a lasso or a drag. */
export class DesktopMonitor extends BaseMonitor {
  private _press?: Press;
  private _lastPoint?: Point;

  constructor(root: Selection) {
    super(root, inputEventTypes.desktop, SWITCHES, ['enableKeyboard']);
    const wheel = UADetector.isFirefox() ? 'DOMMouseScroll' : 'mousewheel';
    const container = root.parent();

    this._listenToMouse('mousedown', (event) => this._mousedown(event));
    this._listenToMouse('mousemove', (event) => this._mousemove(event));
    this._listenToMouse('mouseup', (event) => this._mouseup(event));
    this._listenToMouse('mouseleave', (event) => this._mouseleave(event));
    this._listenToMouse('contextmenu', (event) => this._contextmenu(event));
    this._listen(root, wheel, (event) => this._fireEvent('wheelmove', event));
    if (UADetector.isFirefox() || UADetector.isIE()) {
      // This is the browser's own drag, not the logical `dragstart`. Once it began, mouse moves
      // would stop coming and a lasso or drag would hang.
      this._listen(root, 'dragstart', (event) => event.preventDefault());
    }
    if (container) {
      this._listen(container, 'keydown', (event: KeyboardEvent) => this._keydown(event));
      this._listen(container, 'blur', (event) => this._fireEvent('blur', event));
    }
  }

  /**
   * Drops the press without firing anything, so callers read the press or its gesture first.
   */
  resetStatus(): void {
    this._press = undefined;
  }

  /** Browsers make a mouse of each finger, too. */
  private _listenToMouse(type: string, react: (event: MouseEvent) => void): void {
    this._listen(this._root, type, (event: MouseEvent) => {
      if (!pointerInUse.isFinger()) {
        react(event);
      }
    });
  }

  /** Only the main button presses: the release of another may never reach the page. */
  private _mousedown(event: MouseEvent): void {
    if (event.button === 0) {
      const target = event.target as Element;
      // The path is taken now, since up and click are told with it even if another element lies
      // under the mouse by then.
      this._press = { point: pointOf(event), target, path: pathOf(target, this._root.node) };
      this._fireEvent('down', event);
    }
  }

  private _mousemove(event: MouseEvent): void {
    const point = pointOf(event);
    const press = this._press;
    // A browser may send a move although the mouse stands still, for example when something
    // changes beneath it.
    if (point.x === this._lastPoint?.x && point.y === this._lastPoint.y) {
      return;
    }
    this._lastPoint = point;

    // Decided once per press. Pressed at (10, 10) and now far enough away at (40, 10), it fires up
    // and the start at (10, 10), then the first move at (40, 10) below.
    if (press && !press.gesture && this._hasLeft(press.point, point)) {
      press.gesture = press.path.some((element) => element.matches(DRAGGED)) ? 'drag' : 'lasso';
      this._fireEvent('up', event, press);
      this._fireEvent(`${press.gesture}start`, event, { point: press.point });
    }
    if (!press) {
      this._fireEvent('hover', event);
    } else if (press.gesture) {
      this._fireEvent(`${press.gesture}move`, event);
    }
  }

  private _mouseup(event: MouseEvent): void {
    const press = this._press;
    if (event.button !== 0) {
      return;
    }

    // Cleared before the handlers run, so none of them, even one that throws, leaves a press
    // behind.
    this.resetStatus();
    if (!press) {
      this._fireEvent('hover', event);
    } else if (press.gesture) {
      this._fireEvent(`${press.gesture}end`, event);
    } else {
      // Both are told with the point, target and path of the press, not those of the release, so
      // small trembling does not shift a click.
      this._fireEvent('up', event, press);
      this._fireEvent('click', event, press);
    }
  }

  private _mouseleave(event: Event): void {
    const gesture = this._press?.gesture;

    // A mouse that comes back with its button still down only hovers, because the press is gone.
    this.resetStatus();
    if (gesture) {
      this._fireEvent(`${gesture}end`, event);
    }
  }

  /** Where a press with the control key opens the menu, no release follows it. */
  private _contextmenu(event: Event): void {
    if (!this._press?.gesture) {
      this.resetStatus();
    }
    this._fireEvent('contextmenu', event);
  }

  private _keydown(event: KeyboardEvent): void {
    const name = (UADetector.isFirefox() ? FIREFOX_KEYS : KEYS)[event.keyCode];
    if (name) {
      this._fireEvent(name, event);
    }
  }

  /**
   * A press given as the last argument replaces the event's own point and target; `path` is passed
   * on only when there is one. The Command key counts as the control key.
   */
  private _fireEvent(
    name: InputEventName,
    event: Input,
    { point = pointOf(event), target = event.target as Element, path }: Partial<Press> = {},
  ): void {
    this._send(name, {
      point,
      target,
      ...(path && { path }),
      ctrlKey: Boolean(event.ctrlKey || event.metaKey),
      wheelDelta:
        (event.type === 'DOMMouseScroll' ? -120 * (event.detail ?? 0) : event.wheelDelta) || 0,
      originalEvent: event,
    });
  }
}

/**
 * Key and blur events have no coordinates and give (0, 0).
 */
function pointOf({ clientX = 0, clientY = 0 }: Input): Point {
  return { x: clientX, y: clientY };
}

export default DesktopMonitor;
