import type { Tuple } from '../../framework/chartmodel/types.ts';
import ArrayUtils from '../../framework/common/util/ArrayUtils.ts';
import { BaseScale } from './BaseScale.ts';
import { OrdinalMapping } from './OrdinalMapping.ts';

/** Gives each row of the shape feed a marker shape of a palette, starting over where that ends. */
export class ShapeScale extends BaseScale<Tuple, string> {
  private readonly _scale: OrdinalMapping<string>;

  constructor(domain: Tuple[], palette: readonly string[]) {
    super(domain, palette.slice(0, Math.max(domain.length, 1)));
    this._type = 'shape';
    this._scale = new OrdinalMapping(domain.map(ArrayUtils.valuesToString), this._range);
  }

  scale(row: unknown): string {
    return this._scale.map(ArrayUtils.valuesToString(row));
  }
}

export default ShapeScale;
