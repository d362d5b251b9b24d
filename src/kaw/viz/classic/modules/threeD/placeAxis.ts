import type { Interval } from '../../svg/continuousScale.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type { SpaceAxisModule } from '../axis/contract.ts';
import type { SpaceAxis } from '../bar3d.ts';
import boxGeometry, { type BoxEdges, type BoxSize } from './boxGeometry.ts';
import Point from './Point.ts';
import type ProjectionMatrix from './ProjectionMatrix.ts';

/** "south" is the x axis, "west" the upright one, and "none" that into the depth. */
export type AxisSide = 'south' | 'west' | 'none';

export interface AxisPlace {
  side: AxisSide;
  axis: SpaceAxisModule;
  group: NodeSelection;
  shown: SpaceAxis;
}

/** On the screen. */
interface Direction {
  x: number;
  y: number;
}

/** Shorter ones have no length. */
const LEAST_LENGTH = 0.1;
/** Between an axis and its ticks, in degrees. */
const LEAST_LEAN = 30;
/** Than axes of a flat plot have, but less than the third of the chart beyond which all are left out. */
const MORE_SPACE = 1.1;

/**
 * Puts an axis along its edge of the box, and answers the angle of its labels in degrees, between -90 and
 * 90.
 */
function placeAxis(
  { side, axis, group, shown }: AxisPlace,
  matrix: ProjectionMatrix,
  box: BoxSize,
  edges: BoxEdges,
): number {
  const [origin, tick, end] = pointsOf(side, box, edges).map((point) => point.transform(matrix));
  const isUpright = side === 'west';
  const way = { x: end.x - origin.x, y: end.y - origin.y };
  const ticks = ticksBeside(way, { x: tick.x - origin.x, y: tick.y - origin.y });
  const exact = Math.hypot(way.x, way.y);
  const length = exact < LEAST_LENGTH ? 0 : exact;
  const labelAngle = isUpright ? 0 : boxGeometry.snapLabelAngle(labelAngleOf(ticks));

  // an axis that runs straight up would be taken for a plain one
  axis.angle(isUpright ? 0 : directionOf(way) + 90 || -1);
  axis.tickAngle(isUpright ? 0 : directionOf(ticks));
  axis.labelAngle?.(labelAngle);
  axis.labelAlign?.('start');
  axis.space(lengthAcross(box, labelAngle), true);
  axis.scale(scaleAlong(shown, length));
  axis[isUpright ? 'height' : 'width'](length);
  group.attr('transform', `translate(${origin.x} ${origin.y})`);
  return labelAngle;
}

/** The beginning of an axis, a point in the direction of its ticks, and its end. */
function pointsOf(
  side: AxisSide,
  { width, height, depth }: BoxSize,
  { x0, x1, y0, z0, z1 }: BoxEdges,
): Point[] {
  const points = {
    south: [
      [0, y0, z0],
      [0, y0, z0 === 0 ? -depth : z0 + depth],
      [width, y0, z0],
    ],
    west: [
      [x0, 0, z1],
      [x0 - width, 0, z1],
      [x0, -height, z1],
    ],
    none: [
      [x1, y0, 0],
      [x1 === 0 ? -width : x1 + width, y0, 0],
      [x1, y0, depth],
    ],
  }[side];
  return points.map(([x, y, z]) => new Point(x, y, z));
}

/**
 * The direction of ticks, in which labels leave the axis. Those that point at the viewer hang down, and
 * where the ground is seen from its edge they turn down until they are clear of the axis.
 */
function ticksBeside(way: Direction, ticks: Direction): Direction {
  if (Math.hypot(ticks.x, ticks.y) < LEAST_LENGTH) {
    return { x: 0, y: 1 };
  }
  const turn = directionOf(ticks) - directionOf(way);
  const lean = turn - Math.round(turn / 180) * 180;
  if (Math.abs(lean) >= LEAST_LEAN) {
    return ticks;
  }
  const angle = directionOf(ticks) - lean + (ticks.x < 0 ? -LEAST_LEAN : LEAST_LEAN);
  return { x: Math.cos(radians(angle)), y: Math.sin(radians(angle)) };
}

/** Of the chart in that direction, of which labels take their share. */
function lengthAcross({ width, height }: BoxSize, angle: number): number {
  const [across, down] = [Math.cos(radians(angle)), Math.sin(radians(angle))].map(Math.abs);
  return MORE_SPACE * Math.min(width / across, height / down);
}

/** As far as the edge is long on the screen, in the direction in which the plot has it. */
function scaleAlong({ scale }: SpaceAxis, length: number) {
  const range = scale.range() as number[];
  const isFalling = range.length > 1 && range[0] > range.at(-1)!;
  const interval: Interval = isFalling ? [length, 0] : [0, length];
  const copy = scale.copy();

  return 'rangeBands' in copy ? copy.rangeBands(interval) : copy.range(interval);
}

function labelAngleOf({ x, y }: Direction): number {
  const angle = degrees(Math.atan2(x, y)) + 90;
  return angle > 90 ? angle - 180 : angle < -90 ? angle + 180 : angle;
}

function directionOf({ x, y }: Direction): number {
  return degrees(Math.atan2(y, x));
}

function degrees(radians: number): number {
  return (radians * 180) / Math.PI;
}

function radians(degrees: number): number {
  return (degrees * Math.PI) / 180;
}

export default placeAxis;
