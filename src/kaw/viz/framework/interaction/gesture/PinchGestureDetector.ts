import GestureDetector from './GestureDetector.ts';

/** Two fingers that move apart or together. */
export class PinchGestureDetector extends GestureDetector {
  private _firstDistance = 0;

  /** Their distance, as a multiple of that at the start. */
  scale(): number {
    return this._firstDistance && this._distance() ? this._distance() / this._firstDistance : 1;
  }

  protected override doTouchBegin(): void {
    if (this.totalTouches() >= 2 && !this._isUnderWay()) {
      this._firstDistance = this._distance();
      this.state = 'Began';
    }
  }

  protected override doTouchMove(): void {
    if (this._isUnderWay()) {
      this.state = 'Changed';
    }
  }

  private _distance(): number {
    const [first, second] = this._tracked.values();
    return second ? Math.hypot(second.x - first.x, second.y - first.y) : 0;
  }
}

export default PinchGestureDetector;
