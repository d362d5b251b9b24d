/*
 * Compares a marker's value with those of its neighbours to choose between above and below. At a
 * peak or valley the label stays centred; on a slope it also moves sideways until it clears the
 * line. Horizontal charts skip all this and use the marker's right or left side.
 */
import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import metrics from '../../layout/metrics.ts';
import type { Point, Size } from '../contracts.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';

export interface LineSurroundings {
  /** By data point id. */
  points: ReadonlyMap<string, DrawnPoint>;
  isHorizontal: boolean;
  /** Larger values lie lower. */
  isTopDown: boolean;
  plot: Size;
}

/** The place for the label of a marker that keeps it off its line: outside the bend, or off the slope. */
function placeOnLine(label: Label, surroundings: LineSurroundings): Point {
  const { points, isHorizontal, isTopDown, plot } = surroundings;
  const { dataPoint, box, value } = label;
  const at = (side: 'up' | 'down') => Placement.at(side, dataPoint.box, box);

  if (isHorizontal) {
    const { MARKER_GAP } = metrics.DATALABEL;
    const hasRoom = dataPoint.box.x + dataPoint.box.width + MARKER_GAP + box.width <= plot.width;
    return Placement.at(hasRoom ? 'right' : 'left', dataPoint.box, box, MARKER_GAP);
  }
  const [before, after] = [dataPoint.data.prev, dataPoint.data.next].map((id) => {
    const point = points.get(String(id));
    // A neighbour without a numeric value counts as missing, as at the end of a line.
    return TypeUtils.isNumeric(point?.value) ? point : undefined;
  });
  // A single neighbour stands in for both, so an end point becomes a peak or valley: 5 beside 8 is
  // a valley.
  const [previous, next] = [before ?? after, after ?? before];
  if (!previous || !next) {
    return at('up');
  }

  const [from, to] = [Number(previous.value), Number(next.value)];
  const isValley = from > value && value < to;
  // Equal values count as a peak, so a level line is labelled like one.
  const isPeak = from <= value && value >= to;
  const below = at('down');
  // pushed back into the plot, a label below the lowest marker would cover it
  const isBelow = isValley !== isTopDown && below.y <= plot.height;
  const { x, y } = isBelow ? below : at('up');

  if (isValley || isPeak) {
    return { x, y };
  }
  const rises = to > value;
  const lineX = xOnLine(
    dataPoint.origin,
    (rises ? next : previous).origin,
    isBelow ? y - box.height : y,
  );
  const { SLOPE_CLEARANCE } = metrics.DATALABEL;
  const cleared = rises
    ? Math.min(x, lineX - SLOPE_CLEARANCE - box.width)
    : Math.max(x, lineX + SLOPE_CLEARANCE);

  // A level segment can give no finite crossing, and a label forced to the other side no longer
  // faces this segment; both stay centred.
  return { x: Number.isFinite(cleared) && isBelow === isTopDown ? cleared : x, y };
}

function xOnLine(a: Point, b: Point, y: number): number {
  return a.x + ((y - a.y) * (a.x - b.x)) / (a.y - b.y);
}

export default placeOnLine;
