import { ValueScale } from './ValueScale.ts';

/** The value scale of 100% charts: it maps shares of a total, and no position is negative. */
export class PercentageValueScale extends ValueScale {
  private _total = 1;

  /** The sum of the category whose values are mapped next. Of a total of 0 every share is 0. */
  total(total: number): this {
    this._total = total;
    return this;
  }

  override scale(value: unknown): number {
    return Math.max(super.scale(this._total ? Number(value) / this._total : 0), 0);
  }
}

export default PercentageValueScale;
