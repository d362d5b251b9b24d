import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import metrics from '../../../layout/metrics.ts';
import AxisText from '../../axis/renderer/AxisText.ts';
import type { Box, Point, Size } from '../../contracts.ts';
import BoxIndex from '../../datalabels/BoxIndex.ts';
import type { TextStyle } from '../../util/StyleUtils.ts';

export interface BranchName {
  id: number;
  text: string;
  ctx: DataContext;
}

/** Its box is as wide as the text may be. */
export interface BranchLabel extends BranchName, Box {}

const { RADAR } = metrics;
/** A branch whose sine is smaller stands upright. */
const UPRIGHT = 1e-6;

/** Where the branches of a radar and their labels lie within a size. */
export class RadarGeometry {
  /** In radians, counter-clockwise from the top. */
  readonly angles: number[];
  readonly center: Point;
  readonly radius: number;
  /** Those that are shown. */
  readonly labels: BranchLabel[] = [];

  /** Without a style there are no labels. They keep to the left of the obstacle. */
  constructor(
    { width, height }: Size,
    names: readonly BranchName[],
    style?: TextStyle,
    obstacle?: Box,
  ) {
    this.angles = names.map((_, index) => (2 * Math.PI * index) / names.length);
    this.center = { x: width / 2, y: height / 2 };
    this.radius = Math.max(Math.min(width, height) / 2, 0);

    if (style && this.radius > RADAR.MIN_LABEL_RADIUS) {
      const sizes = names.map(({ text }) => AxisText.measure(text, style));

      this.center.y += RADAR.TOP_BAND / 2;
      const reach = this._reachFor(sizes, width / 2, (height - RADAR.TOP_BAND) / 2);
      this.radius = reach - RADAR.LABEL_GAP;
      this._placeLabels(names, sizes, reach, height, obstacle);
    }
  }

  pointAt(angle: number, distance: number): Point {
    return {
      x: this.center.x - distance * Math.sin(angle),
      y: this.center.y - distance * Math.cos(angle),
    };
  }

  /** How far from the centre the labels begin. Long ones are cut rather than let the radar dwindle. */
  private _reachFor(sizes: readonly Size[], rx: number, ry: number): number {
    const free = Math.min(rx, ry);
    const reach = sizes.reduce((least, { width, height }, index) => {
      const [sin, cos] = [Math.sin, Math.cos].map((part) => Math.abs(part(this.angles[index])));
      return Math.min(
        least,
        sin > UPRIGHT ? (rx - width) / sin : least,
        cos > UPRIGHT ? (ry - height) / cos : least,
      );
    }, free);

    return Math.max(reach, RADAR.MIN_LABEL_RADIUS, free * RADAR.MIN_RADIUS_SHARE);
  }

  /** A label that would leave the plot or touch an earlier one is not shown. */
  private _placeLabels(
    names: readonly BranchName[],
    sizes: Size[],
    reach: number,
    bottom: number,
    obstacle?: Box,
  ) {
    const taken = new BoxIndex<Box>();
    const rx = this.center.x;

    names.forEach((name, index) => {
      const angle = this.angles[index];
      const { x, y } = this.pointAt(angle, reach);
      const side = Math.abs(Math.sin(angle)) > UPRIGHT ? Math.sign(Math.sin(angle)) : 0;
      const { height } = sizes[index];
      const width = Math.min(sizes[index].width, side ? rx - Math.abs(x - rx) : 2 * rx);
      const box = {
        x: x - (width * (1 + side)) / 2,
        y: y - (height * (1 + Math.cos(angle))) / 2,
        width,
        height,
      };
      const gap = metrics.AXIS.LABEL_DISTANCE;
      const shift = side > 0 && obstacle ? overlapOf(box, obstacle) : 0;
      const isInside = box.y > -1 && box.y + height < bottom + 1 && shift <= RADAR.MAX_LABEL_SHIFT;

      box.width -= Math.max(shift - box.x, 0);
      box.x = Math.max(box.x - shift, 0);
      if (isInside && !taken.overlaps({ ...box, x: box.x - gap, width: box.width + 2 * gap })) {
        taken.add(box, box);
        this.labels.push({ ...name, ...box });
      }
    });
  }
}

/** How far the box has to move to the left to be clear of the obstacle. */
function overlapOf(box: Box, { x, y, height }: Box): number {
  const isBeside = box.y + box.height > y && box.y < y + height;
  return isBeside ? Math.max(box.x + box.width + metrics.AXIS.LABEL_DISTANCE - x, 0) : 0;
}

export default RadarGeometry;
