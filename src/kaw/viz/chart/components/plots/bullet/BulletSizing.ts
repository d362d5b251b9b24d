import ColumnSizing from '../column/ColumnSizing.ts';

/** Bullets are sized as columns are, but limits that contradict each other count in no window either. */
export class BulletSizing extends ColumnSizing {
  protected override _widestInWindow(): number {
    return this._limits().max;
  }
}

export default BulletSizing;
