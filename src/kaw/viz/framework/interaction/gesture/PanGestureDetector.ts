import GestureDetector, { type Fingers } from './GestureDetector.ts';

/** One finger from its coming down to its going up. A second finger cancels the gesture. */
export class PanGestureDetector extends GestureDetector {
  /** The element on which the finger came down. */
  target?: Element;

  protected override doTouchBegin({ changedTouches }: Fingers): void {
    if (this.totalTouches() === 1) {
      this.target = changedTouches[0].target as Element;
      this.state = 'Began';
    } else {
      this.state = this._isUnderWay() ? 'Cancelled' : 'Failed';
    }
  }

  protected override doTouchMove(): void {
    if (this._isUnderWay()) {
      this.state = 'Changed';
    }
  }
}

export default PanGestureDetector;
