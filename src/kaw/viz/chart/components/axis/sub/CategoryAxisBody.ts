import SVG from '../../../../framework/common/util/SVG.ts';
import type { Box } from '../../contracts.ts';
import type { OtherSizes } from '../../util/labelLayers/types.ts';
import OrdinalCommonAxisBody from './OrdinalCommonAxisBody.ts';

/** The body of the category axis: it publishes its geometry, and knows what stands beside it. */
export class CategoryAxisBody extends OrdinalCommonAxisBody {
  /** By how much the axis' bound grows while its labels lean. */
  _deltaBound: Box | null = null;

  _setOtherSize(sizes: OtherSizes | null | undefined): this {
    const { valueAxis, categoryAxis2, leftCallouts } = sizes ?? {};
    const width =
      [valueAxis, categoryAxis2, leftCallouts].findLast((size) => size?.width)?.width ?? 0;

    this._otherSize = sizes ?? null;
    this._deltaBound = { x: 0 - width, y: 0, width, height: 0 };
    return this;
  }

  override _addDefaultProperties(): void {
    const readers = {
      'layout.categoryWidth': () => this._categoryWidth(),
      'layout.offsetToChart': () => this._offsetToChart(),
    };

    for (const [path, get] of Object.entries(readers)) {
      if (this._properties.has(path)) {
        this._properties.add(path, { get });
      }
    }
  }

  private _categoryWidth(): number {
    const count = this._data?.getDomain()?.length;
    return count ? this._realSize.width / count : 0;
  }

  /** The groups around an axis are only ever translated. */
  private _offsetToChart(): number {
    let offset = 0;
    let group = this._parent?.node.closest('.v-m-categoryAxis');

    for (; group && group.localName !== 'svg'; group = group.parentElement) {
      offset += SVG.translationOf(group).x;
    }
    return offset;
  }
}

export default CategoryAxisBody;
