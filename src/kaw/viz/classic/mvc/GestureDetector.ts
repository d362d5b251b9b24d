import type { Point } from './componentSpace.ts';
import type UIComponent from './UIComponent.ts';

/** A touch of the document, or a pointer that stands for one. */
export interface Finger {
  identifier?: number;
  pointerId?: number;
  pageX: number;
  pageY: number;
}

/** An event of the document. One without lists is its own single finger. */
export interface FingerEvent extends Partial<Finger> {
  timeStamp?: number;
  touches?: ArrayLike<Finger>;
  targetTouches?: ArrayLike<Finger>;
  changedTouches?: ArrayLike<Finger>;
}

/** A gesture that needs no time is recognized, any other one ends. */
const TransitionState = {
  Possible: 'possible',
  Began: 'began',
  Changed: 'changed',
  Ended: 'ended',
  Recognized: 'ended',
  Cancelled: 'cancelled',
  Failed: 'failed',
} as const;

export type GestureState = (typeof TransitionState)[keyof typeof TransitionState];

const { Possible, Began, Changed, Ended, Cancelled, Failed } = TransitionState;
const LISTENING: readonly GestureState[] = [Possible, Began, Changed];
const ACTIVE: readonly GestureState[] = [Began, Changed, Cancelled, Ended];
const OVER: readonly GestureState[] = [Ended, Failed, Cancelled];

/**
 * Follows the fingers on a component and on all in it. A subclass moves the state in the four hooks, and the
 * actions hear of it. When the last finger is gone, the next gesture can begin.
 */
export class GestureDetector {
  static readonly TransitionState = TransitionState;

  /** Set when the detector is added to it. */
  watchedComponent?: UIComponent;
  /** In the space of the top component. A finger that is gone keeps its last place until the reset. */
  private readonly _points = new Map<number, Point>();
  private readonly _actions: ((detector: this) => void)[] = [];
  private _count = 0;
  private _isEnabled = true;
  private _state: GestureState = Possible;

  get state(): GestureState {
    return this._state;
  }

  /** Only a gesture that has begun can change, but the actions hear of the attempt too. */
  set state(state: GestureState) {
    if (state !== Changed || this._state === Began) {
      this._state = state;
    }
    if (ACTIVE.includes(state)) {
      for (const action of this._actions) {
        action(this);
      }
    }
  }

  addGestureAction(action: (detector: this) => void): void {
    this._actions.push(action);
  }

  enable(): boolean;
  enable(isEnabled: unknown): this;
  enable(...given: [unknown?]): boolean | this {
    if (given.length === 0) {
      return this._isEnabled;
    }
    if (this._isEnabled && !given[0]) {
      this.state = this._state === Began || this._state === Cancelled ? Cancelled : Failed;
    }
    this._isEnabled = Boolean(given[0]);
    return this;
  }

  /** Whether a gesture that is under way has its fingers for itself. */
  cancelTouches(): boolean {
    return true;
  }

  // Where the fingers are

  totalTouches(): number {
    return this._count;
  }

  /** The middle of all fingers. */
  globalLocOfTouchPoints(): Point | undefined {
    const points = this.trackedPoints();
    const mean = (axis: keyof Point) =>
      points.reduce((sum, point) => sum + point[axis], 0) / points.length;

    return points.length > 0 ? { x: mean('x'), y: mean('y') } : undefined;
  }

  globalLocOfGesture(): Point | undefined {
    return this._isActive() ? this.globalLocOfTouchPoints() : undefined;
  }

  involvedTouchePoints(): Point[] {
    return this._isActive() ? this.trackedPoints() : [];
  }

  protected trackedPoints(): Point[] {
    return [...this._points.values()];
  }

  // Input

  touchBegin(event: FingerEvent): void {
    for (const finger of changedFingers(event)) {
      this._points.set(identifierOf(finger), this._placeOf(finger));
      this._count += 1;
    }
    if (this._isListening()) {
      this.doTouchBegin(event);
    }
  }

  touchMove(event: FingerEvent): void {
    if (this._isListening()) {
      this._update(event);
      this.doTouchMove(event);
    }
  }

  touchEnd(event: FingerEvent): void {
    this._lift(event, () => this.doTouchEnd(event));
  }

  touchCancel(event: FingerEvent): void {
    this._lift(event, () => this.doTouchCancel(event));
  }

  reset(): void {
    this.state = Possible;
    this._points.clear();
    this._count = 0;
  }

  // What subclasses do

  protected doTouchBegin(_event: FingerEvent): void {}

  protected doTouchMove(_event: FingerEvent): void {}

  protected doTouchEnd(_event: FingerEvent): void {}

  protected doTouchCancel(_event: FingerEvent): void {}

  private _lift(event: FingerEvent, react: () => void): void {
    this._count -= this._update(event);
    if (this._isListening()) {
      react();
    }
    const isLast = [event.touches, event.targetTouches].some((fingers) => fingers?.length === 0);
    if ((this._count === 0 || isLast) && OVER.includes(this._state)) {
      this.reset();
    }
  }

  /** Answers how many of the fingers it follows. */
  private _update(event: FingerEvent): number {
    const known = changedFingers(event).filter((finger) => this._points.has(identifierOf(finger)));

    for (const finger of known) {
      this._points.set(identifierOf(finger), this._placeOf(finger));
    }
    return known.length;
  }

  private _placeOf({ pageX, pageY }: Finger): Point {
    const component = this.watchedComponent;
    const { x, y } = component?.pagePosition() ?? { x: 0, y: 0 };
    const local = { x: pageX - x, y: pageY - y };
    return component?.pointTo(local) ?? local;
  }

  private _isListening(): boolean {
    return this._isEnabled && LISTENING.includes(this._state);
  }

  private _isActive(): boolean {
    return this._isEnabled && ACTIVE.includes(this._state);
  }
}

function changedFingers(event: FingerEvent): Finger[] {
  return Array.from(event.changedTouches ?? [event as Finger]);
}

function identifierOf({ identifier, pointerId }: Finger): number {
  return identifier ?? pointerId ?? 1;
}

export default GestureDetector;
