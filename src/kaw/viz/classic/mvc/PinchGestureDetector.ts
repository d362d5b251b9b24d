import type { Point } from './componentSpace.ts';
import GestureDetector from './GestureDetector.ts';

const { Possible, Began, Changed, Ended, Cancelled } = GestureDetector.TransitionState;

/** Two fingers that move apart or together, until one of them is lifted. */
export class PinchGestureDetector extends GestureDetector {
  _touchStartPoints: Point[] = [];

  /** How far the fingers are apart, as a multiple of that at the start. */
  scale(): number {
    const start = distanceOf(this._touchStartPoints);
    const present = distanceOf(this.involvedTouchePoints());
    return start > 0 && present > 0 ? present / start : 1;
  }

  protected override doTouchBegin(): void {
    if (this.state === Possible && this.totalTouches() === 2) {
      this._touchStartPoints = this.trackedPoints();
      this.state = Began;
    }
  }

  protected override doTouchMove(): void {
    if (this.state !== Possible) {
      this.state = Changed;
    }
  }

  protected override doTouchEnd(): void {
    if (this.state !== Possible) {
      this.state = Ended;
    }
  }

  protected override doTouchCancel(): void {
    if (this.state !== Possible) {
      this.state = Cancelled;
    }
  }
}

function distanceOf([first, second]: readonly Point[]): number {
  return second ? Math.hypot(second.x - first.x, second.y - first.y) : 0;
}

export default PinchGestureDetector;
