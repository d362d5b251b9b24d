import ArrayUtils from '../../../framework/common/util/ArrayUtils.ts';
import type ColorShapeScaleMerger from '../../../framework/scale/ColorShapeScaleMerger.ts';
import type { LegendFeed, LegendItem } from '../../../framework/scale/legend/types.ts';
import LineLegend from './LineLegend.ts';

/** The legend of charts that mix bars and lines. It can list the series of one shape together. */
export class CombinationLegend extends LineLegend {
  /** Rules stay first; shapes follow as they first occur, and within a shape the measures in order. */
  override _buildColorShapeScale(colorScales: readonly LegendFeed[]): ColorShapeScaleMerger {
    const scale = super._buildColorShapeScale(colorScales);

    if (this._properties.get('groupByShape') && !this._properties.get('order')) {
      const items = scale.items();
      const shapes = ArrayUtils.unique(
        items.filter((item) => !item.isSemanticItem),
        (item) => item.seriesShape,
      ).map((item) => item.seriesShape);
      const group = (item: LegendItem) =>
        item.isSemanticItem ? -1 : shapes.indexOf(item.seriesShape);

      items.sort((a, b) => group(a) - group(b) || this._measureIndex(a) - this._measureIndex(b));
    }
    return scale;
  }

  /** The position of the item's measure on its axis; an item without one comes behind all others. */
  private _measureIndex({ context, isSemanticItem }: LegendItem): number {
    const measure: unknown = isSemanticItem
      ? undefined
      : Reflect.get(Object(context), 'measureNames');
    const positions = [this._data?.valueAxis, this._data?.valueAxis2].map(
      (axis) => axis?.metaData.findIndex(({ id }) => id === measure) ?? -1,
    );
    return positions.find((position) => position >= 0) ?? Number.MAX_SAFE_INTEGER;
  }
}

export default CombinationLegend;
