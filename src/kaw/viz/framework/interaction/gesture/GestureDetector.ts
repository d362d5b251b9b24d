import UADetector from '../../common/util/UADetector.ts';
import type { Point } from '../events.ts';

export type TransitionState =
  'Possible' | 'Began' | 'Changed' | 'Ended' | 'Recognized' | 'Cancelled' | 'Failed';

export type Finger = Pick<Touch, 'identifier' | 'clientX' | 'clientY' | 'target'>;

/** The fingers of one input event. */
export interface Fingers {
  changedTouches: readonly Finger[];
  /** All that are down. */
  touches: readonly Finger[];
}

interface Tracked extends Point {
  /** A lifted finger still counts for the place at which the gesture ends. */
  isLifted?: boolean;
}

/**
 * Follows the fingers on a chart. A subclass moves the state, from `Possible` over `Began` and
 * `Changed` to an end; when the last finger is gone, the gesture is possible again.
 */
export class GestureDetector {
  protected readonly _tracked = new Map<number, Tracked>();
  private _isEnabled = true;
  private _state: TransitionState = 'Possible';
  private readonly _actions: (() => void)[] = [];

  get state(): TransitionState {
    return this._state;
  }

  /** Tells the actions, unless there is no gesture. Only one that has begun can change. */
  set state(state: TransitionState) {
    if (state !== 'Changed' || this._state === 'Began') {
      this._state = state;
    }
    if (state !== 'Possible' && state !== 'Failed') {
      for (const action of this._actions) {
        action();
      }
    }
  }

  addGestureAction(action: (detector: this) => void): this {
    this._actions.push(() => action(this));
    return this;
  }

  enable(): boolean;
  enable(isEnabled: unknown): this;
  enable(...given: unknown[]): boolean | this {
    if (given.length === 0) {
      return this._isEnabled;
    }
    if (this._isEnabled && !given[0]) {
      this.state = this._isIn('Began', 'Cancelled') ? 'Cancelled' : 'Failed';
    }
    this._isEnabled = Boolean(given[0]);
    return this;
  }

  touchBegin(fingers: Fingers): void {
    // There the end of a touch is sometimes not told.
    if (UADetector.isIOS()) {
      const down = fingers.touches.map(({ identifier }) => identifier);
      const lost = [...this._tracked.keys()].filter((identifier) => !down.includes(identifier));

      this._lift(lost, () => this.doTouchCancel());
      this._track(fingers.touches);
    }
    this._track(fingers.changedTouches);
    if (this._isListening()) {
      this.doTouchBegin(fingers);
    }
  }

  touchMove({ changedTouches, touches }: Fingers): void {
    if (this._isListening() && this._update([...changedTouches, ...touches]).length > 0) {
      this.doTouchMove();
    }
  }

  /** Lifting one finger ends the following of all. */
  touchEnd({ changedTouches, touches }: Fingers): void {
    this._lift(this._update([...changedTouches, ...touches]), () => this.doTouchEnd());
  }

  touchCancel({ changedTouches }: Fingers): void {
    this._lift(this._update(changedTouches), () => this.doTouchCancel());
  }

  totalTouches(): number {
    return [...this._tracked.values()].filter(({ isLifted }) => !isLifted).length;
  }

  /** The middle of the fingers, while there is a gesture. */
  globalLocOfGesture(): Point | undefined {
    const hasGesture = this._isEnabled && !this._isIn('Possible', 'Failed');
    return hasGesture ? this.globalLocOfTouchPoints() : undefined;
  }

  globalLocOfTouchPoints(): Point | undefined {
    const points = [...this._tracked.values()];
    const mean = (axis: keyof Point) =>
      points.reduce((sum, point) => sum + point[axis], 0) / points.length;

    return points.length > 0 ? { x: mean('x'), y: mean('y') } : undefined;
  }

  reset(): void {
    this.state = 'Possible';
  }

  protected doTouchBegin(_fingers: Fingers): void {}

  protected doTouchMove(): void {}

  protected doTouchEnd(): void {
    if (this._isUnderWay()) {
      this.state = 'Ended';
    }
  }

  protected doTouchCancel(): void {
    if (this._isUnderWay()) {
      this.state = 'Cancelled';
    }
  }

  protected _isUnderWay(): boolean {
    return this._isIn('Began', 'Changed');
  }

  private _isIn(...states: TransitionState[]): boolean {
    return states.includes(this._state);
  }

  private _isListening(): boolean {
    return this._isEnabled && this._isIn('Possible', 'Began', 'Changed');
  }

  private _track(fingers: readonly Finger[]): void {
    for (const { identifier, clientX: x, clientY: y } of fingers) {
      this._tracked.set(identifier, { x, y });
    }
  }

  /** Moves those of the fingers that it follows, and answers their identifiers. */
  private _update(fingers: readonly Finger[]): number[] {
    const known = fingers.filter(({ identifier }) => this._tracked.has(identifier));

    this._track(known);
    return known.map(({ identifier }) => identifier);
  }

  private _lift(identifiers: readonly number[], react: () => void): void {
    for (const identifier of identifiers) {
      this._tracked.get(identifier)!.isLifted = true;
    }
    try {
      if (identifiers.length > 0 && this._isListening()) {
        react();
      }
    } finally {
      for (const identifier of identifiers) {
        this._tracked.delete(identifier);
      }
      if (this._tracked.size === 0 && this._isIn('Ended', 'Failed', 'Cancelled')) {
        this.reset();
      }
    }
  }
}

export default GestureDetector;
