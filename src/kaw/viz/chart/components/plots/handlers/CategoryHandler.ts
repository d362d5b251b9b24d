import type CategoryScale from '../../../scales/CategoryScale.ts';
import type { ItemHandler, Slot } from '../ItemScaleHandler.ts';
import type { Stretch } from '../types.ts';
import AxisHandler, { type ScaleRequest } from './AxisHandler.ts';

export interface CategoryOptions {
  isHorizontal?: boolean;
  /** With "center" a point lies in the middle of its slot and has no extent. */
  alignment?: string;
  itemScaleHandler?: ItemHandler;
}

const WHOLE: Slot = [0, 1];

/** Places a point in the slot that its series has within the band of its category; a line has none. */
export class CategoryHandler extends AxisHandler<CategoryScale, CategoryOptions> {
  private _scaleByIndex: readonly Slot[] | null = null;

  override init(scale: CategoryScale | null, count: number, range: number): void {
    super.init(scale, count, range);
    this._scaleByIndex = scale?.getRangeInterval() ?? null;
    if (scale) {
      this.options.itemScaleHandler?.init(count);
    }
  }

  scale(_value: unknown, { index, seriesIndex, shape, rawData }: ScaleRequest): Stretch {
    const [bandStart, bandEnd] = this._scaleByIndex?.[index] ?? WHOLE;
    if (shape === 'line') {
      return [((bandStart + bandEnd) / 2) * this._range, 0];
    }

    const [from, to] = this.options.itemScaleHandler?.get(seriesIndex, rawData) ?? WHOLE;
    const band = bandEnd - bandStart;
    const start = (bandStart + band * from) * this._range;
    const extent = band * (to - from) * this._range;

    return this.options.alignment === 'center' ? [start + extent / 2, 0] : [start, extent];
  }
}

export default CategoryHandler;
