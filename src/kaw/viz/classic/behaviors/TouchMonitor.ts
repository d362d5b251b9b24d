import Geometry from '../../../ui/dom/Geometry.ts';
import stopsScrolling from '../../../ui/dom/stopsScrolling.ts';
import type { Point } from '../../chart/components/contracts.ts';
import UADetector from '../../framework/common/util/UADetector.ts';
import type { EventManager } from '../modules/event/Manager.ts';
import PanGestureDetector from '../mvc/PanGestureDetector.ts';
import PinchGestureDetector from '../mvc/PinchGestureDetector.ts';
import TapGestureDetector from '../mvc/TapGestureDetector.ts';
import TransitionState from '../mvc/TransitionState.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import BaseMonitor from './BaseMonitor.ts';
import type { InputData, InputName } from './contract.ts';

type Drag = 'lasso' | 'pan';

/** What the fingers do: nothing yet, something that is not known yet, or one has pressed, or it drags. */
type Status = 'hover' | 'unknown' | 'pressed' | Drag;

interface Finger {
  clientX: number;
  clientY: number;
}

interface Fingers {
  touches: ArrayLike<Finger>;
  changedTouches: ArrayLike<Finger>;
}

const { Began, Changed } = TransitionState;
const DRAGS = [
  ...(['lassostart', 'lassomove', 'lassoend'] as const),
  ...(['panstart', 'panmove', 'panend'] as const),
  ...(['pinchstart', 'pinchmove', 'pinchend'] as const),
];

/** What a finger turns, while it scrolls the page from anywhere else on the chart. */
const TURNED = '.v-turnable';

/**
 * The monitor of fingers. It tells of a finger as of a mouse that presses and releases; what the finger
 * does beyond that, detectors on the chart's top component tell it, which hear of an event after it.
 */
export class TouchMonitor extends BaseMonitor {
  private readonly _tap = new TapGestureDetector();
  private readonly _pan = new PanGestureDetector();
  private readonly _pinch = new PinchGestureDetector();
  private _isWatching = false;
  private _status: Status = 'hover';
  private _start?: Point;
  /** The latest one that has reached the chart. */
  private _event?: Event;
  /** Its target, which it forgets itself when it has been handled. */
  private _target: Element | null = null;

  constructor() {
    const gates = DRAGS.map((name) => [name, switchOf(name)]);
    super(
      [
        ...(['click', 'hover', 'mousedown', 'mouseup', 'mouseover'] as const),
        ...(['mouseout', 'mouseleave'] as const),
        ...DRAGS,
      ],
      Object.fromEntries(gates),
    );
  }

  registerEvent(root: NodeSelection, eventManager?: EventManager): void {
    const [start, move, end, cancel] = UADetector.isWindowsSurface()
      ? ['pointerdown', 'pointermove', 'pointerup', 'pointercancel']
      : ['touchstart', 'touchmove', 'touchend', 'touchcancel'];

    this._root = root;
    // nothing more is heard of a finger when a drawing has removed its element
    if (this._target && !this._target.isConnected) {
      this._breakOff(this._event!, root.node());
    }
    this._listen(start, (event) => this._press(event), true);
    this._listen(move, (event) => this._move(event), true);
    this._listen(end, (event) => this._release(event));
    this._listen(cancel, (event) => this._breakOff(event));
    if (start === 'pointerdown') {
      this._listen('pointerleave', (event) => this._leave(event));
    }
    if (eventManager && !this._isWatching) {
      this._isWatching = true;
      this._watch(eventManager);
    }
  }

  override destroy(): void {
    for (const detector of this._detectors()) {
      detector.enable(false);
    }
    this._event = undefined;
    this._target = null;
    super.destroy();
  }

  private _detectors() {
    return [this._tap, this._pan, this._pinch];
  }

  private _watch(eventManager: EventManager): void {
    this._tap.addGestureAction(() => this._click());
    this._pan.addGestureAction(() => this._drag());
    this._pinch.addGestureAction(() => this._zoom());
    // the page may react to the click that browsers make of a tap
    this._tap.cancelTouches(false);
    for (const detector of this._detectors()) {
      eventManager.addGestureDetector(detector);
    }
  }

  // Events of the document

  private _press(event: Event): void {
    const { touches } = fingersOf(event);

    this._breakOff(event);
    if (stopsScrolling(event)) {
      return;
    }
    this._start = touches.length > 1 ? undefined : pointOf(touches[0]);
    this._status = 'unknown';
    for (const name of ['hover', 'mouseover', 'mousedown'] as const) {
      this._fire(name);
    }
    this._keepFromPage(touches.length > 1 || this._isSet('enablePan'));
  }

  /** A lasso ends where the finger leaves the chart. */
  private _move(event: Event): void {
    const { touches } = fingersOf(event);
    const status = this._status;
    this._note(event);

    // from the first move on, or the browser has begun to scroll
    this._keepFromPage(Boolean(this._target?.closest(TURNED)));
    if (status !== 'lasso' && status !== 'pan') {
      return;
    }
    const point = pointOf(touches[0]);
    const target = this._elementAt(point);

    if (status === 'lasso' && target && !this._holds(target)) {
      this._status = 'hover';
      this._fire('lassoend', { point, target: this._root!.select('.v-eventLayer').node() });
      return;
    }
    this._fire(`${status}move`, { point, target });
    this._keepFromPage(touches.length > 1 || status === 'lasso' || this._isSet('enablePan'));
  }

  private _release(event: Event): void {
    const { touches, changedTouches } = fingersOf(event);
    const point = pointOf(changedTouches[0]);
    const status = this._status;

    this._note(event);
    if (status === 'lasso' || status === 'pan') {
      this._status = 'hover';
      this._fire(`${status}end`, { point, target: this._elementAt(point) });
    } else if (status === 'unknown') {
      this._status = 'pressed';
      if (this._isClick(this._start, point)) {
        this._fire('mouseup', { point, target: this._elementAt(point) });
      }
    }
    this._keepFromPage(touches.length > 1 || this._isSet('enablePan'));
  }

  /** The end of a drag never comes when another finger joins in, or the browser takes the touch over. */
  private _breakOff(event: Event, target?: Element | null): void {
    const status = this._status;

    this._note(event, target);
    this._status = 'hover';
    if (status === 'lasso' || status === 'pan') {
      this._fire(`${status}end`, { isCancelled: true });
    }
  }

  private _leave(event: Event): void {
    const status = this._status;

    this._note(event);
    this._status = 'hover';
    if (status === 'lasso' || status === 'pan') {
      const [finger] = Array.from(fingersOf(event).changedTouches);
      this._fire(`${status}end`, { point: pointOf(finger), target: this._root!.node() });
    }
    for (const detector of this._detectors()) {
      detector.reset();
    }
  }

  private _note(event: Event, target = event.target as Element | null): void {
    this._event = event;
    this._target = target;
  }

  // Gestures

  /** To the detector a short drag is a tap, too, and so is one on what lies over the chart. */
  private _click(): void {
    const target = this._target;
    const origin = Geometry.boxOf(this._tap.watchedComponent!.container);
    const [{ x, y }] = this._tap.involvedTouchePoints();
    const point = { x: x + origin.x, y: y + origin.y };

    if (this._status === 'pressed' && target && this._holds(target, this._elementAt(point))) {
      this._fire('click', { point, target });
    }
  }

  private _drag(): void {
    const isMouse = (this._event as PointerEvent | undefined)?.pointerType === 'mouse';
    const kind: Drag = this._pan._isLasso && !UADetector.isWindowsPhone() ? 'lasso' : 'pan';

    if (this._pan.state === Changed && this._status === 'unknown' && !(kind === 'pan' && isMouse)) {
      this._status = kind;
      this._fire(`${kind}start`, { point: this._start });
    }
  }

  private _zoom(): void {
    const scale = Math.round(this._pinch.scale() * 100) / 100;
    const { state } = this._pinch;

    if (state === Began) {
      this._fire('pinchstart', { point: this._pinch.globalLocOfGesture(), scale });
    } else if (state === Changed) {
      this._fire('pinchmove', { scale });
    } else {
      this._fire('pinchend');
    }
  }

  private _fire(name: InputName, more?: InputData): void {
    const [first] = this._event ? Array.from(fingersOf(this._event).touches) : [];

    this._send(name, {
      ...(first && { point: pointOf(first) }),
      target: this._target,
      ...more,
    });
  }

  private _keepFromPage(isOurs: boolean): void {
    if (isOurs && this._event?.cancelable) {
      this._event.preventDefault();
    }
  }

  private _holds(...elements: (Element | null)[]): boolean {
    return elements.every((element) => this._root?.node()?.contains(element));
  }

  /** A finger's events stay with the element on which it came down. */
  private _elementAt({ x, y }: Point): Element | null {
    const tree = this._root?.node()?.getRootNode() as Document | ShadowRoot | undefined;
    return tree?.elementFromPoint?.(x, y) ?? this._target;
  }
}

/** Such as "enableLassoStart". */
function switchOf(name: string): string {
  const [, drag, step] = /^(lasso|pan|pinch)(.*)$/.exec(name)!;
  return `enable${[drag, step].map((word) => word[0].toUpperCase() + word.slice(1)).join('')}`;
}

/** A pointer stands for one finger. */
function fingersOf(event: Event): Fingers {
  return 'changedTouches' in event
    ? (event as TouchEvent)
    : { touches: [event as PointerEvent], changedTouches: [event as PointerEvent] };
}

function pointOf({ clientX, clientY }: Finger): Point {
  return { x: clientX, y: clientY };
}

export default TouchMonitor;
