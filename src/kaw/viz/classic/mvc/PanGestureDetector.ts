import type { Point } from './componentSpace.ts';
import GestureDetector from './GestureDetector.ts';
import type TouchEvent from './TouchEvent.ts';

const { Possible, Began, Changed, Ended, Cancelled, Failed } = GestureDetector.TransitionState;
/** A finger that has moved less rests. */
const LEAST_MOVEMENT = 15;
/** In milliseconds. Longer than a tap, and over before a browser takes it for a long press. */
const REST = 300;

/**
 * One finger that moves. If it has rested before, it draws a lasso, and the page does not scroll. A second
 * finger ends the gesture.
 */
export class PanGestureDetector extends GestureDetector {
  _isLasso = false;
  private _first?: Point;
  private _pressedAt = 0;

  protected override doTouchBegin({ timeStamp }: TouchEvent): void {
    if (this.totalTouches() > 1) {
      this.state = this.state === Possible ? Failed : Cancelled;
      return;
    }
    this._first = this.globalLocOfTouchPoints();
    this._pressedAt = timeStamp;
  }

  protected override doTouchMove({ timeStamp }: TouchEvent): void {
    const [first, present] = [this._first, this.globalLocOfTouchPoints()];

    if (this.state !== Possible) {
      this.state = Changed;
    } else if (
      first &&
      present &&
      Math.hypot(present.x - first.x, present.y - first.y) >= LEAST_MOVEMENT
    ) {
      this._isLasso = timeStamp - this._pressedAt >= REST;
      this.cancelTouches(this._isLasso);
      this.state = Began;
      this.state = Changed;
    }
  }

  protected override doTouchEnd(): void {
    this.state = this.state === Possible ? Failed : Ended;
  }

  protected override doTouchCancel(): void {
    this.state = this.state === Possible ? Failed : Cancelled;
  }
}

export default PanGestureDetector;
