import metrics from '../../layout/metrics.ts';
import type { Box, Point } from '../contracts.ts';
import BoxIndex from './BoxIndex.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement, { type Side } from './Placement.ts';

/** The labels of a radar's markers, which stand on the side that faces away from the centre. */
export class RadarDataLabels extends DataLabels {
  override readonly _isScattered = true;

  private _center: Point = { x: 0, y: 0 };
  private _obstacles = new BoxIndex<Box>();

  /** The obstacles are the other texts of the radar. */
  setCenter(center: Point, obstacles: readonly Box[]): void {
    this._center = center;
    this._obstacles = new BoxIndex();
    for (const box of obstacles) {
      this._obstacles.add(box, box);
    }
  }

  /** Where another text is in the way, the first other side that is free. */
  override _computeDataLabelPosition({ dataPoint, box }: Label): Point {
    const [dx, dy] = [dataPoint.origin.x - this._center.x, dataPoint.origin.y - this._center.y];
    const across: Side = dx < -1 ? 'left' : 'right';
    const upright: Side = dy < 0 ? 'up' : 'down';
    const outwards = Math.abs(dx) > Math.abs(dy) ? [across, upright] : [upright, across];
    const places = [...outwards, 'right' as const].map((side) =>
      Placement.at(side, dataPoint.box, box, metrics.DATALABEL.MARKER_GAP),
    );
    const isFree = ({ x, y }: Point) =>
      !this._obstacles.overlaps({ ...box, x: box.x + x, y: box.y + y });

    return places.find(isFree) ?? places[0];
  }

  override _isMarker(): boolean {
    return true;
  }

  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    return super.hideConditional(
      labels.filter(({ ink }) => !this._obstacles.overlaps(ink)),
      points,
    );
  }
}

export default RadarDataLabels;
