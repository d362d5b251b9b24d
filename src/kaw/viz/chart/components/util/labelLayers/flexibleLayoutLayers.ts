import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import cellFields from './cellFields.ts';
import ShownCells from './ShownCells.ts';
import type { BandedLayer } from './types.ts';

/**
 * Shares the room across an axis among its layers, or among their bands alone, and answers what they
 * take. Inner layers give way first: when room is short, or when an outer layer has lost labels.
 */
function flexibleLayoutLayers(
  layers: BandedLayer[],
  isVertical: boolean,
  available?: number | null,
  isEmptyAllowed = false,
): number {
  let candidates = layers.filter(isShown);
  let total = 0;

  for (const layer of candidates) {
    layer.hasEmptyCell = layer.cells?.some((cell) => !cell.isVisible);
  }
  for (let pass = 0; pass < layers.length; pass++) {
    const count = candidates.length;

    total = distributeLayerBands(candidates, available ?? Infinity);
    const wasBlocked = !isEmptyAllowed && hideBlockedLayers(candidates);
    candidates = candidates.filter(isShown);

    const last = candidates.at(-1);
    if (last?.cells && last.reCalculateLayerContext && candidates.length < count) {
      ShownCells.recalculateLayer(candidates, candidates.length - 1, {
        isVertical,
        isEmptyAllowed,
      });
      candidates = candidates.filter(isShown);
    } else if (!wasBlocked) {
      break;
    }
  }

  for (const layer of candidates) {
    fitCells(layer, isVertical);
  }
  return total;
}

function isShown({ isVisible }: BandedLayer): boolean {
  return isVisible !== false;
}

/** Shows the leading layers whose minima fit, with bands in the proportion of their typical ones. */
function distributeLayerBands(layers: BandedLayer[], available: number): number {
  const room = NumberUtils.round(available);
  let left = room;

  for (const layer of layers) {
    left = NumberUtils.round(left - layer.minLayerBand);
    layer.isVisible = left >= 0;
    layer.layerBand = layer.isVisible ? layer.maxLayerBand : 0;
  }

  const shown = layers.filter(isShown);
  if (sum(shown, 'maxLayerBand') > room) {
    shareWithFloors(shown, room);
    spendLeftover(shown, capAtMaxima(shown, room));
  }
  return sum(shown, 'layerBand');
}

/** A layer whose share is below its minimum gets that, and the others share the rest. */
function shareWithFloors(layers: BandedLayer[], room: number): void {
  share(layers, room);

  const raised = layers.filter((layer) => layer.layerBand! < layer.minLayerBand);
  if (raised.length > 0) {
    for (const layer of raised) {
      layer.layerBand = layer.minLayerBand;
    }
    const others = layers.filter((layer) => !raised.includes(layer));
    shareWithFloors(others, room - sum(raised, 'layerBand'));
  }
}

/** What a layer cannot use goes to the later ones. Answers what is left at the end. */
function capAtMaxima(layers: BandedLayer[], room: number): number {
  let left = room;

  layers.forEach((layer, index) => {
    const isCut = layer.layerBand! > layer.maxLayerBand;

    layer.layerBand = Math.min(layer.layerBand!, layer.maxLayerBand);
    left -= layer.layerBand;
    if (isCut) {
      shareWithFloors(layers.slice(index + 1), left);
    }
  });
  return left;
}

function spendLeftover(layers: BandedLayer[], leftover: number): void {
  let left = Math.max(leftover, 0);

  for (const layer of layers) {
    const taken = Math.min(layer.maxLayerBand - layer.layerBand!, left);
    layer.layerBand = layer.layerBand! + taken;
    left -= taken;
  }
}

function share(layers: BandedLayer[], room: number): void {
  const niceTotal = sum(layers, 'niceLayerBand');

  for (const layer of layers) {
    layer.layerBand = niceTotal > 0 ? (room * layer.niceLayerBand) / niceTotal : 0;
  }
}

/** Inner labels mislead under a group that has no label. Answers whether any layer was hidden. */
function hideBlockedLayers(layers: BandedLayer[]): boolean {
  const blocking = layers.findIndex((layer) => layer.isVisible && layer.hasEmptyCell);
  const blocked = blocking < 0 ? [] : layers.slice(blocking + 1).filter(isShown);

  for (const layer of blocked) {
    layer.isVisible = false;
  }
  return blocked.length > 0;
}

function fitCells({ cells = [], layerBand = 0 }: BandedLayer, isVertical: boolean): void {
  const { across, contentAcross } = cellFields(isVertical);

  for (const cell of cells) {
    cell[across] = isVertical ? layerBand : Math.min(cell[across], layerBand);
    cell[contentAcross] &&= Math.min(cell[contentAcross], layerBand - ShownCells.LAYER_PADDING);
  }
}

function sum(layers: BandedLayer[], key: 'layerBand' | 'niceLayerBand' | 'maxLayerBand'): number {
  return NumberUtils.round(layers.reduce((total, layer) => total + (layer[key] ?? 0), 0));
}

export default flexibleLayoutLayers;
