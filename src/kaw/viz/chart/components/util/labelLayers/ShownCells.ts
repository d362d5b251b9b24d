import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import metrics from '../../../layout/metrics.ts';
import cellFields from './cellFields.ts';
import type { BandedLayer, LabelCell, Measure } from './types.ts';

/** Which cells of a layer are shown, and how thick that makes the layer. */

export interface Recalculation {
  isVertical: boolean;
  /** Whether a group of categories may stay without any label. */
  isEmptyAllowed?: boolean;
  /** Where no label of the layer fits its band, give up the inner layers and thin this one. */
  hideInnerWhenEmpty?: boolean;
  /** Without it the cells must have been measured. */
  measure?: Measure;
}

const LAYER_PADDING = metrics.AXIS.TICK_LENGTH + metrics.AXIS.LABEL_GAP;

const ShownCells = {
  /** What a layer is thicker than its labels. */
  LAYER_PADDING,

  /** Shows exactly these cells, which are measured, and sets the layer's bands. */
  show(layer: BandedLayer, shown: readonly LabelCell[], isVertical: boolean): void {
    const { across } = cellFields(isVertical);
    const bandFor = (key: 'textBand' | 'minTextBand') =>
      NumberUtils.round(
        shown.reduce((max, cell) => Math.max(max, cell[key] ?? 0), 0) + LAYER_PADDING,
      );

    for (const cell of layer.cells ?? []) {
      cell.isVisible = false;
    }
    layer.isVisible = shown.length > 0;
    if (!layer.isVisible) {
      return;
    }

    layer.layerBand = bandFor('textBand');
    layer.minLayerBand = Math.min(bandFor('minTextBand'), layer.layerBand);
    for (const cell of shown) {
      cell.isVisible = true;
      cell[across] = layer.layerBand;
    }
    computeLayerBands(layer, shown, isVertical);
  },

  /** Picks the cells of a layer whose labels are equally long along the axis; one is measured. */
  recalculateLayer(layers: BandedLayer[], index: number, options: Recalculation): void {
    const layer = layers[index];
    const cells = layer.cells ?? [];
    const parents = layers[index - 1]?.cells ?? [{ children: cells }];
    const runs = parents.map(({ children = [] }, parentIndex) => {
      for (const child of children) {
        child.parentIndex = index > 0 ? parentIndex : -1;
      }
      return children;
    });
    const isLast = () => layers.findLast(({ isVisible }) => isVisible !== false) === layer;
    let choice = select(cells, runs, isLast(), options);

    if (choice.shown.length === 0 && options.hideInnerWhenEmpty && !isLast()) {
      for (const inner of layers.slice(index + 1)) {
        inner.isVisible = false;
      }
      choice = select(cells, runs, true, options);
    }
    for (const cell of options.measure ? choice.measured : []) {
      options.measure!(cell);
    }
    ShownCells.show(layer, choice.shown, options.isVertical);
  },
};

/**
 * The last shown layer takes as many labels as each group has room for. An outer one shows those that
 * fit their band, and has the spaced ones measured too, in case that it becomes the last.
 */
function select(
  cells: LabelCell[],
  runs: LabelCell[][],
  isLast: boolean,
  { isVertical, isEmptyAllowed }: Recalculation,
): { shown: LabelCell[]; measured: Iterable<LabelCell> } {
  const { band, contentAlong } = cellFields(isVertical);
  const extent = cells.find((cell) => cell.contentHeight)?.[contentAlong] ?? 0;
  const picks = runs.map((run) => pickSpacedCells(extent, run, band));

  if (isLast) {
    const shown = isEmptyAllowed || picks.every(({ length }) => length > 0) ? picks.flat() : [];
    return { shown, measured: shown };
  }
  const shown = cells.filter((cell) => cell[band] > extent);
  return { shown, measured: new Set([...picks.flat(), ...shown]) };
}

/** The cells of a run whose labels, each this long, clear one another and the run's ends. */
function pickSpacedCells(
  extent: number,
  run: LabelCell[],
  band: 'cellWidth' | 'cellHeight',
): LabelCell[] {
  const total = run.reduce((sum, cell) => sum + cell[band], 0);
  let passed = 0;
  let lastEnd = 0;

  return run.filter((cell) => {
    const start = passed + cell[band] / 2 - extent / 2;
    const isPicked = start > lastEnd && start + extent <= total;

    passed += cell[band];
    lastEnd = isPicked ? start + extent : lastEnd;
    return isPicked;
  });
}

/** Labels that stand across the axis can be cut: their typical band holds four in five of them. */
function computeLayerBands(layer: BandedLayer, shown: readonly LabelCell[], isVertical: boolean) {
  const full = layer.layerBand ?? 0;

  layer.maxLayerBand = layer.niceLayerBand = full;
  if (isVertical || layer.rotated) {
    const { contentAcross } = cellFields(isVertical);
    const extents = shown.map((cell) => cell[contentAcross] ?? 0).sort((a, b) => a - b);
    const typical = NumberUtils.round(extents[Math.ceil(extents.length * 0.8) - 1]);
    layer.niceLayerBand = Math.max(typical, layer.minLayerBand);
  }
}

export default ShownCells;
