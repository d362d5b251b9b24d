import type { AxisBindingField } from './AxisBodyUtil.ts';
import cellFields from './labelLayers/cellFields.ts';
import flexibleLayoutLayers from './labelLayers/flexibleLayoutLayers.ts';
import layoutCells from './labelLayers/layoutCells.ts';
import mergeLabels from './labelLayers/mergeLabels.ts';
import type { LabelLayer } from './labelLayers/types.ts';

/**
 * The labels of a category axis, one layer for each field. The operations stand in the order in which
 * an axis calls them; all after the first two change the layers in place.
 */
const BuildLayerUtil = {
  mergeLabels,

  /** The layers of the fields that are not hidden, linked to each other anew. */
  _filter(
    layers: LabelLayer[],
    fields: readonly AxisBindingField[] | null | undefined,
  ): LabelLayer[] {
    const kept = layers.filter((_layer, index) => !fields?.[index]?.invisible);

    if (kept.length < layers.length) {
      for (const [index, layer] of kept.entries()) {
        adopt(layer, kept[index + 1]);
      }
    }
    return kept;
  },

  /** Gives each cell its band. `ranges` has each category's start and end, as shares of the length. */
  assignCellSize(
    layers: LabelLayer[],
    ranges: readonly (readonly number[])[],
    length: number,
    isVertical: boolean,
  ): void {
    const { band } = cellFields(isVertical);

    for (const { cells } of layers) {
      let next = 0;

      for (const cell of cells) {
        const spanned = ranges.slice(next, (next += cell.space));
        cell[band] = spanned.reduce((sum, [start, end]) => sum + Math.abs(end - start) * length, 0);
        cell.cellStart = spanned[0][0] * length;
        cell.cellEnd = spanned.at(-1)![1] * length;
        cell.middle = (cell.cellStart + cell.cellEnd) / 2;
      }
    }
  },

  layoutCells,
  flexibleLayoutLayers,

  getVisibleLayers(layers: LabelLayer[], hideSubLevels: boolean): LabelLayer[] {
    return hideSubLevels ? layers.slice(0, 1) : layers.filter(({ isVisible }) => isVisible);
  },
};

/** Makes the inner layer's cells the children of the cells that span them. */
function adopt({ cells }: LabelLayer, inner: LabelLayer | undefined): void {
  let next = 0;

  for (const cell of cells) {
    cell.children = inner && [];
    for (let spanned = 0; inner && spanned < cell.space; spanned += inner.cells[next++].space) {
      cell.children!.push(inner.cells[next]);
    }
  }
}

export default BuildLayerUtil;
