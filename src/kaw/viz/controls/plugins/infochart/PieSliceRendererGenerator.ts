/*
 * Writes the sliceShapeFill that fits a slice into its graphic and then leaves the drawing to the
 * default renderer, which therefore has to be called last. Without a fill the slice keeps its
 * colour.
 */
import type { ParameterEntry } from '../../chart/adapters/renderer/RendererInfoBase.ts';
import getPropertiesByCtx, { type Item } from './getPropertiesByCtx.ts';

interface SliceItem extends Item {
  graphic: { color?: string | null };
}

/** Gives slices colours of their own. */
const PieSliceRendererGenerator = {
  name: 'pieSliceRenderer',

  fn:
    (entries: readonly ParameterEntry[]) =>
    <Drawn>(item: SliceItem, defaults: { renderer(item: SliceItem): Drawn }): Drawn => {
      const fill = getPropertiesByCtx(item, entries)?.sliceShapeFill;
      if (fill) {
        item.graphic.color = fill;
      }
      return defaults.renderer(item);
    },
};

export default PieSliceRendererGenerator;
