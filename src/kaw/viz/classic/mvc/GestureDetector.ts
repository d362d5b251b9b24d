import type { Point } from './componentSpace.ts';
import type TouchEvent from './TouchEvent.ts';
import type { TouchPoint } from './TouchList.ts';
import TransitionState, { type GestureState } from './TransitionState.ts';
import type UIComponent from './UIComponent.ts';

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
  private readonly _actions: (() => void)[] = [];
  private _count = 0;
  private _isEnabled = true;
  private _cancelsTouches = true;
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
        action();
      }
    }
  }

  addGestureAction(action: (detector: this) => void): void {
    this._actions.push(() => action(this));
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
  cancelTouches(): boolean;
  cancelTouches(isAlone: boolean): this;
  cancelTouches(isAlone?: boolean): boolean | this {
    if (isAlone === undefined) {
      return this._cancelsTouches;
    }
    this._cancelsTouches = isAlone;
    return this;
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

  touchBegin(event: TouchEvent): void {
    // each pointer has lists of its own, which tell nothing of others
    const isAlone =
      event.type === 'touchstart' && event.touches.length() === event.changedTouches.length();
    if (isAlone || this._count === 0) {
      this._forgetFormer();
    }
    for (const finger of event.changedTouches.all()) {
      this._points.set(finger.identifier, this._placeOf(finger));
      this._count += 1;
    }
    if (this._isListening()) {
      this.doTouchBegin(event);
    }
  }

  touchMove(event: TouchEvent): void {
    if (this._isListening()) {
      this._update(event);
      this.doTouchMove(event);
    }
  }

  touchEnd(event: TouchEvent): void {
    this._lift(event, () => this.doTouchEnd(event));
  }

  touchCancel(event: TouchEvent): void {
    this._lift(event, () => this.doTouchCancel(event));
  }

  reset(): void {
    this.state = Possible;
    this._points.clear();
    this._count = 0;
  }

  // What subclasses do

  protected doTouchBegin(_event: TouchEvent): void {}

  protected doTouchMove(_event: TouchEvent): void {}

  protected doTouchEnd(_event: TouchEvent): void {}

  protected doTouchCancel(_event: TouchEvent): void {}

  /** A finger's end never comes when its element has left the document, and numbers may go on. */
  private _forgetFormer(): void {
    if (this._state !== Possible) {
      this.state = this._isListening() ? Cancelled : Failed;
      this.reset();
    }
    this._points.clear();
    this._count = 0;
  }

  private _lift(event: TouchEvent, react: () => void): void {
    this._count -= this._update(event);
    if (this._isListening()) {
      react();
    }
    const isLast = [event.touches, event.targetTouches].some((fingers) => fingers.length() === 0);
    if ((this._count === 0 || isLast) && OVER.includes(this._state)) {
      this.reset();
    }
  }

  /** Answers how many of the fingers it follows. */
  private _update(event: TouchEvent): number {
    const known = event.changedTouches
      .all()
      .filter(({ identifier }) => this._points.has(identifier));

    for (const finger of known) {
      this._points.set(finger.identifier, this._placeOf(finger));
    }
    return known.length;
  }

  private _placeOf({ pageXY }: TouchPoint): Point {
    const component = this.watchedComponent!;
    const { x, y } = component.pagePosition();
    return component.pointTo({ x: pageXY.x - x, y: pageXY.y - y });
  }

  private _isListening(): boolean {
    return this._isEnabled && LISTENING.includes(this._state);
  }

  private _isActive(): boolean {
    return this._isEnabled && ACTIVE.includes(this._state);
  }
}

export default GestureDetector;
