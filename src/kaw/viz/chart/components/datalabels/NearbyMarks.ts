import type { Box } from '../contracts.ts';
import BoxIndex from './BoxIndex.ts';
import type DrawnPoint from './DrawnPoint.ts';
import Placement from './Placement.ts';

/** How the marks of a plot show their values. */
export interface MarkReading {
  /** Along which values run. Without it, numbers stand on all sides of their marks. */
  axis: 'x' | 'y' | undefined;
  /** Whether the mark lies at its value. The others are bars, which end there. */
  isMarker(point: DrawnPoint): boolean;
  /** Whether the bar grows downwards or to the left. */
  isTurned(bar: DrawnPoint): boolean;
  /** Whether the number of this point may lie on bars that don't end there. */
  mayCrossBars(point: DrawnPoint): boolean;
}

/** Equally near is not nearer. */
const ROUNDING = 0.01;
/** How many heights of its own digits a number on a bar keeps off markers, for which it would pass there. */
const ROOM_ON_BAR = 3;
/**
 * Most numbers stand above their marks or to the right, so one on the other side passes for that of the next
 * mark from further away.
 */
const ROOM_BEHIND = 0.5;

/**
 * The marks of one pass over the labels. A number beside its mark is read as the value of the nearest one, so
 * there may be none closer to it than its own.
 */
export class NearbyMarks {
  private readonly _reading: MarkReading;
  private readonly _marks = new BoxIndex<DrawnPoint>();

  constructor(points: readonly DrawnPoint[], reading: MarkReading) {
    this._reading = reading;
    for (const point of points) {
      this._marks.add(point.box, point);
    }
  }

  /**
   * Whether a number that covers this box would be misread: as the value of another mark than its own, or
   * since its own marker hides a digit.
   */
  claim(ink: Box, own: DrawnPoint): boolean {
    const { axis, isMarker, mayCrossBars } = this._reading;
    const isOwn = (point: DrawnPoint) => point === own;
    if (axis && isMarker(own) && this.touch(this._grown(ink, -ROUNDING), isOwn)) {
      return true;
    }

    const isOnBar = !isMarker(own) && Placement.contains(own.box, ink);
    const reach = isOnBar
      ? ROOM_ON_BAR * Math.min(ink.width, ink.height)
      : this._distance(ink, own);
    const seen = isMarker(own) ? this._withRoomBehind(ink, own) : ink;
    const around = this._grown(seen, reach - ROUNDING);
    const isNearer = (other: DrawnPoint) =>
      isMarker(other)
        ? isOnBar || this._gap(seen, other) === 0 || this._distance(seen, other) < reach - ROUNDING
        : !isOnBar && !(mayCrossBars(own) && this._runsThrough(other, around));

    return this._marks.touches(around, (other) => other !== own && isNearer(other));
  }

  /** Whether the box touches a mark that passes the test. */
  touch(box: Box, test: (point: DrawnPoint) => boolean = () => true): boolean {
    return this._marks.touches(box, test);
  }

  private _withRoomBehind(ink: Box, { box: own }: DrawnPoint): Box {
    const { axis } = this._reading;
    const room = ROOM_BEHIND * ink.height;

    if (axis !== 'x' && ink.y > own.y + own.height) {
      return { ...ink, height: ink.height + room };
    }
    if (axis === 'x' && ink.x + ink.width < own.x) {
      return { ...ink, x: ink.x - room, width: ink.width + room };
    }
    return ink;
  }

  /** To the middle of a marker, or to the end of a bar, also from beyond its beginning. */
  private _distance(ink: Box, point: DrawnPoint): number {
    const { axis, isMarker, isTurned } = this._reading;
    const { x, width, height } = point.box;
    const gap = this._gap(ink, point);

    if (isMarker(point)) {
      return gap + (axis ? (axis === 'x' ? width : height) / 2 : 0);
    }
    return axis === 'x' && isTurned(point) && ink.x > x + width ? gap + width : gap;
  }

  private _gap(ink: Box, { box }: DrawnPoint): number {
    const { axis } = this._reading;
    const across = Math.max(box.x - ink.x - ink.width, ink.x - box.x - box.width);
    const upright = Math.max(box.y - ink.y - ink.height, ink.y - box.y - box.height);
    return Math.max(axis === 'y' ? 0 : across, axis === 'x' ? 0 : upright, 0);
  }

  private _grown({ x, y, width, height }: Box, by: number): Box {
    const { axis } = this._reading;
    const [dx, dy] = [axis === 'y' ? 0 : by, axis === 'x' ? 0 : by];
    return { x: x - dx, y: y - dy, width: width + 2 * dx, height: height + 2 * dy };
  }

  /** Whether the end of the bar is on the far side of the box. */
  private _runsThrough(bar: DrawnPoint, { x, y, width, height }: Box): boolean {
    const { axis, isTurned } = this._reading;
    const [start, end, from, to] =
      axis === 'x'
        ? [bar.box.x, bar.box.x + bar.box.width, x, x + width]
        : [bar.box.y, bar.box.y + bar.box.height, y, y + height];
    return (axis === 'x') === isTurned(bar) ? start <= from : end >= to;
  }
}

export default NearbyMarks;
