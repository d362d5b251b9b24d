/*
 * Feeds touch events, or pointer events on some devices, to three gesture detectors and turns what
 * they report into logical events. Each input event becomes a list of fingers and goes to every
 * detector, whose callbacks then send hover, down, up, click, drag, pinch and touchchange. A
 * press, kept from the start of a pan to its end, decides between click and drag. Elements that
 * were touched are listened to directly until the last finger is lifted, in case they leave the
 * document meanwhile.
 */
import stopsScrolling from '../../../ui/dom/stopsScrolling.ts';
import Selection, { type DrawnElement } from '../common/svg/Selection.ts';
import UADetector from '../common/util/UADetector.ts';
import BaseMonitor, { type Switches } from './BaseMonitor.ts';
import type { InputData, Point } from './events.ts';
import type GestureDetector from './gesture/GestureDetector.ts';
import type { Fingers } from './gesture/GestureDetector.ts';
import PanGestureDetector from './gesture/PanGestureDetector.ts';
import PinchGestureDetector from './gesture/PinchGestureDetector.ts';
import TouchChangeGestureDetector from './gesture/TouchChangeGestureDetector.ts';
import inputEventTypes from './inputEventTypes.ts';
import pathOf from './pathOf.ts';

/**
 * These are the names of the detectors' methods, which `_touchHandler` calls by name.
 */
type Step = 'touchBegin' | 'touchMove' | 'touchEnd' | 'touchCancel';

const TOUCH_STEPS: Readonly<Record<string, Step>> = {
  touchstart: 'touchBegin',
  touchmove: 'touchMove',
  touchend: 'touchEnd',
  touchcancel: 'touchCancel',
};
const POINTER_STEPS: typeof TOUCH_STEPS = {
  pointerdown: 'touchBegin',
  pointermove: 'touchMove',
  pointerup: 'touchEnd',
  pointerleave: 'touchEnd',
  pointercancel: 'touchCancel',
};

/**
 * `touchstart` is not among them, since following begins with it.
 */
const FOLLOWED = ['touchmove', 'touchend', 'touchcancel'];

const SWITCHES: Switches = {
  enableClick: ['click'],
  enableHover: ['hover'],
  enableDown: ['down'],
  enableUp: ['up'],
  enableDrag: ['dragstart', 'dragmove', 'dragend'],
  enablePinch: ['pinchstart', 'pinchmove', 'pinchend'],
};

/** A pinch is told again when its scale has changed by more than this factor. */
const PINCH_STEP = 1.02;

/** The monitor of fingers. One finger taps or drags, two pinch. */
export class MobileMonitor extends BaseMonitor {
  /**
   * Each step reaches the detectors in this order, so the press is up to date before a pinch or a
   * change of touches is told.
   */
  private readonly _detectors: readonly GestureDetector[] = [
    new PanGestureDetector().addGestureAction((pan) => this._panHandler(pan)),
    new PinchGestureDetector().addGestureAction((pinch) => this._pinchhandler(pinch)),
    new TouchChangeGestureDetector().addGestureAction((count) => this._touchChangeHandler(count)),
  ];
  private readonly _followed: Selection[] = [];
  private _originalEvent?: Event;
  /**
   * Where the finger came down and on what; `isDragging` is set once and holds until the press
   * ends.
   */
  private _press?: { point: Point; path: readonly Element[]; isDragging?: boolean };
  private _lastScale = 1;

  constructor(root: Selection) {
    super(root, inputEventTypes.mobile, SWITCHES, ['enableHover']);
    const steps = UADetector.isWindowsSurface() ? POINTER_STEPS : TOUCH_STEPS;

    for (const [type, step] of Object.entries(steps)) {
      this._listen(root, type, (event: TouchEvent | PointerEvent) => {
        // Touch events have no `pointerType` and pass, as does a pen; a mouse pointer is left out.
        if (!('pointerType' in event && event.pointerType === 'mouse')) {
          this._touchHandler(event, step);
        }
      });
    }
  }

  /** The input event that is being handled, or was last. */
  getOriginalEvent(): Event | undefined {
    return this._originalEvent;
  }

  resetStatus(): void {
    this._press = undefined;
  }

  override destroy(): void {
    // These listeners were not added through `_listen`, so they are removed here.
    this._stopFollowing();
    super.destroy();
  }

  private _touchHandler(event: TouchEvent | PointerEvent, step: Step): void {
    const fingers = fingersOf(event);

    // Set before the detectors run, because their callbacks read it to build the data and to
    // prevent the browser's default.
    this._originalEvent = event;
    if (event.type === 'touchstart') {
      this._follow(new Selection(event.target as DrawnElement));
    }
    for (const detector of this._detectors) {
      detector[step](fingers);
    }
    // `touches` holds the fingers still down, so with two of them the following lasts until both
    // are lifted.
    if (fingers.touches.length === 0) {
      this._stopFollowing();
    }
  }

  /**
   * A finger's events stay with the element on which it came down. A plot that is moved draws that
   * anew, and from outside the document they no longer reach the root.
   */
  private _follow(target: Selection): void {
    this._followed.push(target);
    for (const type of FOLLOWED) {
      target.on(`${type}.finger`, (event: TouchEvent) => {
        // While the element is in the document, its events reach the root, and handling them here
        // too would count them twice. The comparison with the target leaves out events that bubble
        // up from a child.
        if (event.target === target.node && !event.composedPath().includes(this._root.node)) {
          this._touchHandler(event, TOUCH_STEPS[type]);
        }
      });
    }
  }

  private _stopFollowing(): void {
    // `splice(0)` empties the list and yields the old entries, so a second call finds nothing to
    // do.
    for (const target of this._followed.splice(0)) {
      for (const type of FOLLOWED) {
        target.on(`${type}.finger`, null);
      }
    }
  }

  private _panHandler(pan: PanGestureDetector): void {
    const here = this._dataOf(pan, pan.target);
    if (pan.state === 'Began' && stopsScrolling(this._originalEvent)) {
      // Without a press, `_move` and `_release` send nothing for the rest of this pan.
      this.resetStatus();
    } else if (pan.state === 'Began') {
      this._press = { point: here.point, path: pathOf(here.target, this._root.node) };
      // A finger cannot hover before it touches, so hover is sent along with the touch, ahead of
      // down.
      this._send('hover', here);
      this._send('down', here);
    } else if (pan.state === 'Changed') {
      this._move(here);
    } else {
      // Only a pan that ended normally may become a click; any other outcome still closes the
      // press or the drag.
      this._release(here, pan.state === 'Ended');
    }
  }

  private _move(here: InputData): void {
    const press = this._press;

    // Pressed at (100, 100) and far enough away at (130, 100), the finger gives up and `dragstart`
    // at (100, 100), then `dragmove` at (130, 100) in the same step.
    if (press && !press.isDragging && this._hasLeft(press.point, here.point)) {
      press.isDragging = true;
      this._send('up', { ...here, point: press.point, path: press.path });
      this._send('dragstart', { ...here, point: press.point });
    }
    if (press?.isDragging) {
      this._send('dragmove', here);
    }
  }

  private _release(here: InputData, isLifted: boolean): void {
    const press = this._press;

    // The press is forgotten before anything is sent, so a handler that throws cannot leave it
    // open.
    this.resetStatus();
    if (press?.isDragging) {
      this._send('dragend', here);
    } else if (press) {
      // Up and click happen where the finger came down, even if it has slid a little since.
      const pressed = { ...here, point: press.point, path: press.path };

      this._send('up', pressed);
      if (isLifted) {
        this._send('click', pressed);
      }
    }
  }

  private _pinchhandler(pinch: PinchGestureDetector): void {
    const data = { ...this._dataOf(pinch), scale: Math.round(pinch.scale() * 100) / 100 };
    // Measured against the scale last told, not the previous event, so slow pinching adds up.
    // After 1.5, a scale of 1.52 gives about 1.013 and stays quiet; 1.54 gives about 1.027 and is
    // told.
    const change = data.scale / this._lastScale;

    this._originalEvent?.preventDefault();
    if (pinch.state === 'Began') {
      // The start is told whatever its scale, and the following changes are measured from it.
      this._lastScale = data.scale;
      this._send('pinchstart', data);
    } else if (change > PINCH_STEP || change < 1 / PINCH_STEP) {
      this._lastScale = data.scale;
      this._send(pinch.state === 'Changed' ? 'pinchmove' : 'pinchend', data);
    }
  }

  /** With more than one finger on the chart, the page neither zooms nor scrolls. */
  private _touchChangeHandler(count: TouchChangeGestureDetector): void {
    if (count.totalTouches() > 1) {
      this._originalEvent?.preventDefault();
    }
    // Sent for a single finger too; only the prevention above needs two.
    this._send('touchchange', {
      ...this._dataOf(count),
      totalTouchesNumber: count.totalTouches(),
      changedTouchesNumber: count.changedTouchesNumber(),
    });
  }

  /**
   * Pinches and touch changes have no element of their own and name the root. Without a location
   * the point is (0, 0).
   */
  private _dataOf(detector: GestureDetector, target: Element = this._root.node): InputData {
    const point = detector.globalLocOfTouchPoints() ?? { x: 0, y: 0 };
    return { point, target, originalEvent: this._originalEvent };
  }
}

/** A pointer counts as one finger. */
function fingersOf(event: TouchEvent | PointerEvent): Fingers {
  // Only touch events have this list. It is no array, hence the copies.
  if ('changedTouches' in event) {
    return { changedTouches: Array.from(event.changedTouches), touches: Array.from(event.touches) };
  }
  const { pointerId: identifier, clientX, clientY } = event;
  const touches = [{ identifier, clientX, clientY, target: event.target! }];
  return { changedTouches: touches, touches };
}

export default MobileMonitor;
