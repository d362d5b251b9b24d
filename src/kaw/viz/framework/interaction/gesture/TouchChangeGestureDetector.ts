import GestureDetector from './GestureDetector.ts';

/** Tells of every change in the number of fingers that are down. */
export class TouchChangeGestureDetector extends GestureDetector {
  private _lastTotal = 0;
  private _changed = 0;

  /** Negative when fingers have been lifted. */
  changedTouchesNumber(): number {
    return this._changed;
  }

  protected override doTouchBegin(): void {
    const isFirst = this._lastTotal === 0;

    if (this._count()) {
      this.state = isFirst ? 'Began' : 'Changed';
    }
  }

  protected override doTouchEnd(): void {
    if (this._isUnderWay() && this._count()) {
      this.state = this._lastTotal === 0 ? 'Ended' : 'Changed';
    }
  }

  protected override doTouchCancel(): void {
    this.doTouchEnd();
  }

  /** Answers whether the number has changed. */
  private _count(): boolean {
    const total = this.totalTouches();
    if (total === this._lastTotal) {
      return false;
    }

    this._changed = total - this._lastTotal;
    this._lastTotal = total;
    return true;
  }
}

export default TouchChangeGestureDetector;
