import type { Point } from './componentSpace.ts';
import GestureDetector from './GestureDetector.ts';
import type TouchEvent from './TouchEvent.ts';

const { Possible, Recognized, Failed } = GestureDetector.TransitionState;
/** Fingers that stray farther do not tap. */
const MAXIMUM_MOVEMENT = 50;
/** In milliseconds, from when a finger comes down to when it is lifted. People who take their time tap, too. */
const PRESS = { shortest: 20, longest: 500 };
/** In milliseconds, between the beginnings of two taps in a row. */
const LONGEST_INTERVAL = 300;
const MOST_FINGERS = 5;

/** Short presses at one place: of one finger or of several that come down at once, once or in a row. */
export class TapGestureDetector extends GestureDetector {
  private _fingers: number;
  private _taps: number;
  private _tapCount = 0;
  /** Where the first tap has begun. */
  private _first?: Point;
  private _pressedAt = 0;

  constructor(fingers?: number, taps?: number) {
    super();
    this._fingers = fingers && fingers > 0 && fingers <= MOST_FINGERS ? fingers : 1;
    this._taps = taps && taps > 0 ? taps : 1;
  }

  touchesRequired(): number;
  touchesRequired(fingers: unknown): this;
  touchesRequired(...given: [unknown?]): number | this {
    if (given.length === 0) {
      return this._fingers;
    }
    this._fingers = Number(given[0]);
    return this;
  }

  tapsRequired(): number;
  tapsRequired(taps: unknown): this;
  tapsRequired(...given: [unknown?]): number | this {
    if (given.length === 0) {
      return this._taps;
    }
    this._taps = Number(given[0]);
    return this;
  }

  override reset(): void {
    super.reset();
    this._tapCount = 0;
    this._first = undefined;
    this._pressedAt = 0;
  }

  /** A tap that comes too late, or too far away, is the first of a new row. */
  protected override doTouchBegin({ timeStamp }: TouchEvent): void {
    if (this.state !== Possible) {
      return;
    }
    if (this.totalTouches() !== this._fingers) {
      this.state = Failed;
      return;
    }
    if (
      this._tapCount === 0 ||
      this._hasStrayed() ||
      timeStamp - this._pressedAt > LONGEST_INTERVAL
    ) {
      this._tapCount = 0;
      this._first = this.globalLocOfTouchPoints();
    }
    this._pressedAt = timeStamp;
  }

  protected override doTouchEnd({ timeStamp }: TouchEvent): void {
    if (this.state !== Possible || !this._first) {
      return;
    }
    const press = timeStamp - this._pressedAt;

    if (this._hasStrayed() || press < PRESS.shortest || press > PRESS.longest) {
      this.state = Failed;
      return;
    }
    this._tapCount += 1;
    if (this._tapCount >= this._taps) {
      this.state = Recognized;
    }
  }

  protected override doTouchCancel(): void {
    if (this.state === Possible) {
      this.state = Failed;
    }
  }

  private _hasStrayed(): boolean {
    const [first, present] = [this._first, this.globalLocOfTouchPoints()];
    return Boolean(
      first && present && Math.hypot(present.x - first.x, present.y - first.y) > MAXIMUM_MOVEMENT,
    );
  }
}

export default TapGestureDetector;
