/*
 * Works through the layers from the outermost inward; a hidden layer hides the ones inside it. A
 * layer is first tested for lying flat, which measures cells, and then goes to the flat path, to
 * the thinning of a single layer or to the grouping of several. Results are kept in the layers and
 * cells themselves, so the chosen path has to measure with its own settings after the test.
 */
import PositionUtil from '../../../../framework/common/util/PositionUtil.ts';
import metrics from '../../../layout/metrics.ts';
import fillPreferredSize, { type MeasureSettings } from './fillPreferredSize.ts';
import LabelScan, { type Bound } from './LabelScan.ts';
import roomBefore from './roomBefore.ts';
import ShownCells from './ShownCells.ts';
import type { LabelCell, LabelLayer, LabelLayoutConfig, Measure } from './types.ts';

const { AXIS } = metrics;
/** The most labels that are measured to find the width of thinned ones. */
const WIDTH_SAMPLES = 50;

/**
 * Decides for each layer how its labels stand and which are shown: they lie flat while they fit, else
 * they rotate, and where that is not enough every n-th is shown. An axis that is too thin to read them
 * rotated lays every n-th flat. Labels of several layers rotate by a right angle, so that they keep
 * between the long ticks.
 */
function layoutCells(layers: LabelLayer[], bound: Bound, config: LabelLayoutConfig): void {
  layers.forEach(reset);
  if (!config.labelVisible) {
    keepRoomForTicks(layers);
    return;
  }

  layers.forEach((layer, index) => {
    if (layer.isVisible === false || layers[index - 1]?.isVisible === false) {
      layer.isVisible = false;
    } else {
      layoutLayer(layers, index, bound, config);
    }
  });
}

/**
 * Undefined means undecided, whereas false hides a layer: a false left from an earlier run would
 * hide it again, along with the layers inside it.
 */
function reset(layer: LabelLayer): void {
  layer.isVisible = layer.hasEmptyCell = undefined;
  layer.rotated = layer.reCalculateLayerContext = false;
  for (const cell of layer.cells) {
    cell.isVisible = false;
    cell.contentWidth = cell.contentHeight = cell._preferredSize = undefined;
  }
}

/**
 * Equal minimum, typical and maximum bands leave no play for sharing out room.
 */
function keepRoomForTicks(layers: LabelLayer[]): void {
  for (const layer of layers) {
    layer.isVisible = layer === layers.at(-1);
    layer.layerBand = layer.minLayerBand = AXIS.TICK_LENGTH;
    layer.niceLayerBand = layer.maxLayerBand = AXIS.TICK_LENGTH;
  }
}

function layoutLayer(layers: LabelLayer[], index: number, bound: Bound, config: LabelLayoutConfig) {
  const layer = layers[index];
  const isVertical = PositionUtil.isVertical(config.position);
  const settings: MeasureSettings = {
    renderer: config.labelRenderer,
    position: config.position,
    styles: index < layers.length - 1 ? config.propParentStyle : config.propStyle,
    rotated: false,
    rotationAngle: angleOf(config, layers.length),
    disableAutoRotation: false,
    otherSize: config.otherSize,
    wrap: config.wrap,
  };

  // An upright axis skips the test and goes on to the thinning below with its labels unrotated.
  layer.rotated = !isVertical && rotates(layers, index, bound, settings, config);
  layer.rotationAngle = settings.rotationAngle;
  if (!isVertical && !layer.rotated) {
    ShownCells.show(layer, flatCells(layer.cells, bound, settings), false);
    return;
  }

  const standing = { ...settings, rotated: layer.rotated };
  const measure: Measure = (cell) => fillPreferredSize(cell, standing);
  if (layers.length === 1) {
    ShownCells.show(layer, everyNthCell(layer.cells, bound, measure), isVertical);
  } else {
    showInGroups(layers, index, measure, config);
  }

  // The band is compared with the room, so this has to follow the layout above. Inner layers are
  // hidden before the loop in layoutCells reaches them, which then passes over them.
  if (index === 0 && layer.rotated && leavesStubs(layer, config)) {
    for (const inner of layers.slice(1)) {
      inner.isVisible = false;
    }
    layer.rotated = layer.reCalculateLayerContext = false;
    ShownCells.show(layer, flatCells(layer.cells, bound, settings, AXIS.READABLE_WIDTH), false);
  }
}

/** For one of several layers whose labels stand across the axis. */
function showInGroups(
  layers: LabelLayer[],
  index: number,
  measure: Measure,
  config: LabelLayoutConfig,
) {
  const layer = layers[index];

  measure(layer.cells[0]);
  layer.reCalculateLayerContext = true;
  ShownCells.recalculateLayer(layers, index, {
    isVertical: PositionUtil.isVertical(config.position),
    isEmptyAllowed: config.isAllowEmptySegement,
    hideInnerWhenEmpty: true,
    measure,
  });
  // A higher minimum makes flexibleLayoutLayers drop the layer rather than squeeze it below a
  // readable cut, but it is not raised beyond the band the layer has. If the sum were 40, a band
  // of 60 would give 40 and a band of 25 would give 25.
  const readable = Math.min(layer.layerBand, AXIS.SHORTEST_CUT + ShownCells.LAYER_PADDING);
  layer.minLayerBand = Math.max(layer.minLayerBand, readable);
  layer.niceLayerBand = Math.max(layer.niceLayerBand, readable);
}

function angleOf(
  { rotationAngleSetting, defaultRotationAngle }: LabelLayoutConfig,
  layers: number,
) {
  // A missing value fails both comparisons and is passed over like one out of range. A setting of
  // 120 with a default of 45 gives 45, which two layers turn into 90. An angle of 0 stays 0, and
  // rotates then keeps several layers flat.
  const angle =
    [rotationAngleSetting, defaultRotationAngle].find((given) => given >= 0 && given <= 90) ??
    AXIS.ROTATION_ANGLE;
  return angle > 0 && layers > 1 ? 90 : angle;
}

function rotates(
  layers: LabelLayer[],
  index: number,
  bound: Bound,
  settings: MeasureSettings,
  { truncatedLabelRatioSetting: ratio, autoRotateSetting, isAllowEmptySegement }: LabelLayoutConfig,
): boolean {
  const { cells } = layers[index];
  const angle = settings.rotationAngle;
  const isOuter = index < layers.length - 1;
  const isFixed = autoRotateSetting === 'fixed' && !isOuter;
  const measure: Measure = (cell) => fillPreferredSize(cell, settings, flatRoom(cell));

  if (layers.length === 1) {
    const rule = { ratio, angle, isFixed, isEmptyAllowed: isAllowEmptySegement };
    return LabelScan.layerNeedsRotation(cells, bound, measure, rule);
  }
  if (angle === 0 || (isOuter && cells.every((cell) => flatRoom(cell) >= AXIS.READABLE_WIDTH))) {
    return false;
  }
  return isFixed || !LabelScan.canKeepUnrotated(cells, ratio, measure);
}

function leavesStubs({ layerBand }: LabelLayer, { room, autoRotateSetting }: LabelLayoutConfig) {
  return autoRotateSetting !== 'fixed' && room < Math.min(layerBand, AXIS.READABLE_BAND);
}

function flatRoom(cell: LabelCell): number {
  return Math.max(cell.cellWidth - AXIS.LABEL_DISTANCE, 0);
}

/** All labels, cut to their bands; where those are too narrow for that, as many as fit uncut. */
function flatCells(
  cells: LabelCell[],
  bound: Bound,
  settings: MeasureSettings,
  shortestCut = 0,
): LabelCell[] {
  const flat = { ...settings, disableAutoRotation: true };
  const lacksRoom = (cell: LabelCell) => {
    const { noLabelSpace, rotated, cellWidth } = fillPreferredSize(cell, flat, flatRoom(cell));
    return noLabelSpace || (rotated === false && cellWidth < shortestCut);
  };

  // By now every cell has been measured at its final room, so the list can be returned as it is.
  // An empty list also ends here, which keeps the stride below from being 0.
  if (!cells.some(lacksRoom)) {
    return cells;
  }
  // 120 cells give a stride of 3 and thus 40 samples; counting from the end makes the last cell
  // one of them.
  const stride = Math.ceil(cells.length / WIDTH_SAMPLES);
  const widest = Math.max(
    ...cells
      .filter((_cell, index) => (cells.length - 1 - index) % stride === 0)
      .map((cell) => fillPreferredSize(cell, flat).textSize?.width ?? 0),
  );
  // The cap keeps one long label from crowding out the rest: on an axis of 180 with a widest label
  // of 80, each gets 60.
  const room = Math.min(widest, (bound[1] - bound[0]) / 3);
  let free = bound[0] - roomBefore(settings.otherSize);

  // Relies on cells in axis order, since free is where the next label may begin. The first may
  // reach back into the room before the axis, but none may pass its end.
  return cells.filter((cell) => {
    if (cell.middle - room / 2 < free || cell.middle + room / 2 > bound[1]) {
      return false;
    }
    fillPreferredSize(cell, flat, room);
    free = cell.middle + room / 2 + 2 * AXIS.LABEL_DISTANCE;
    return true;
  });
}

/** From the first on, though it may reach a little beyond the axis: the row is read from there. */
function everyNthCell(cells: LabelCell[], [start, end]: Bound, measure: Measure): LabelCell[] {
  const { box } = AXIS.LABEL_OVERHANG;
  const bound: Bound = [start - box, end + box];
  const candidates = LabelScan.excludeCrossBoundCells(cells, bound, measure);
  // Without a step only the first candidate is tried.
  const step = LabelScan.getStep(candidates, 0, measure) ?? candidates.length;
  const shown: LabelCell[] = [];

  for (let index = 0; index < candidates.length; index += step) {
    const cell = candidates[index];
    measure(cell);

    // a custom renderer's labels may differ in length
    const isClear = cell.start! >= (shown.at(-1)?.end ?? -Infinity) - LabelScan.TOLERANCE;
    if (isClear && !LabelScan.isCellOutOfBound(cell, bound)) {
      shown.push(cell);
    }
  }
  return shown;
}

export default layoutCells;
