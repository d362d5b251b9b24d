import type { Tuple } from '../../framework/chartmodel/types.ts';
import ArrayUtils from '../../framework/common/util/ArrayUtils.ts';
import { BaseScale } from './BaseScale.ts';
import { OrdinalMapping } from './OrdinalMapping.ts';

export type Band = [start: number, end: number];

/** Gives each category an equal band. Bands run upwards from 0, whichever way the range does. */
export class CategoryScale extends BaseScale<Tuple, number> {
  private _bands: Band[] | undefined;
  private _scale: OrdinalMapping<Band> | undefined;

  constructor(domain: Tuple[], range: number[] = [0, 1]) {
    super(domain, range);
    this._type = 'categorical';
  }

  /** Equal categories each have a band, but only the first is found by its value. */
  scale(value: unknown): Band {
    const bands = this.getRangeInterval();
    this._scale ??= new OrdinalMapping(this._domain.map(ArrayUtils.valuesToString), bands);
    return this._scale.map(ArrayUtils.valuesToString(value));
  }

  /** The bands in the order of the domain. */
  getRangeInterval(): Band[] {
    if (!this._bands || this._isReset) {
      const width = this.getRangeBand();
      this._bands = Array.from(this._domain, (_, index) => [index * width, index * width + width]);
      this._scale = undefined;
      this._isReset = false;
    }
    return this._bands;
  }

  /** The width of a band; 0 without categories. */
  getRangeBand(): number {
    const count = this._domain.length;
    return count && Math.abs(this._range[0] - this._range[1]) / count;
  }
}

export default CategoryScale;
