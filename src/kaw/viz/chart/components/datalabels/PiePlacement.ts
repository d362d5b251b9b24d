import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import metrics from '../../layout/metrics.ts';
import type { Box, Point, Size } from '../contracts.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import type { DataLabelSettings } from './types.ts';

/** Angles are radians, clockwise from the top. */
export interface Sector {
  startAngle: number;
  endAngle: number;
  innerRadius: number;
  outerRadius: number;
}

export type LocationMode = 'inside' | 'outside' | 'line';

const { PIE_BLANK_CORNER, PIE_LINE_OFFSET, PIE_LABEL_GAP, PIE_OVERHANG } = metrics.DATALABEL;
const MIDDLE = 0.5;

/** By how many half sizes an outside label moves off its anchor, up to that many eighths of π. */
const SECTORS = [
  { upTo: 1, x: 0, y: -1 },
  { upTo: 2, x: 1, y: -1 },
  { upTo: 6, x: 1, y: 0 },
  { upTo: 7, x: 1, y: 1 },
  { upTo: 9, x: 0, y: 1 },
  { upTo: 10, x: -1, y: 1 },
  { upTo: 14, x: -1, y: 0 },
  { upTo: 15, x: -1, y: -1 },
];

/** Where the label of one slice lies. Points are seen from the centre of the pie. */
export class PiePlacement {
  readonly mode: LocationMode;
  private readonly _sector: Sector;
  private readonly _centre: Point;
  private readonly _angle: number;
  /** Of the anchor, the point on the middle of the slice that the label belongs to. */
  private readonly _radius: number;

  constructor(slice: DrawnPoint, { distance, line }: DataLabelSettings, isDonut: boolean) {
    const sector = PiePlacement.sectorOf(slice);
    const { startAngle, endAngle, innerRadius, outerRadius } = sector;
    const ratio = radiusRatio(distance, outerRadius);
    const start = isDonut && ratio < 1 ? innerRadius : 0;

    this.mode = ratio < 1 ? 'inside' : line?.visible ? 'line' : 'outside';
    this._sector = sector;
    this._centre = slice.origin;
    this._angle = (startAngle + endAngle) / 2;
    this._radius = start + ratio * (outerRadius - start);
  }

  static sectorOf({ node }: DrawnPoint): Sector {
    const none = { startAngle: 0, endAngle: 0, innerRadius: 0, outerRadius: 0 };
    return DataGraphics.getData<Sector>(node.firstChild ?? node) ?? none;
  }

  translationOf(box: Box): Point {
    const { x, y } = this._middleOf(box);
    return {
      x: this._centre.x + x - (box.x + box.width / 2),
      y: this._centre.y + y - (box.y + box.height / 2),
    };
  }

  /** From the rim out to the anchor, then towards the label; in the label's coordinates. */
  leaderLine({ translation }: Label): string {
    const anchor = this._at(this._radius);
    const end = { x: anchor.x + this._side() * PIE_LINE_OFFSET, y: anchor.y };
    const corners = [this._at(this._sector.outerRadius), anchor, end].map(
      ({ x, y }) => `${x + this._centre.x - translation.x} ${y + this._centre.y - translation.y}`,
    );
    return `M${corners.join(' L')}`;
  }

  /** Whether a label keeps off the neighbours of its slice, and close to the slice. */
  holds(ink: Size): boolean {
    return ink.width <= this.widthFor(ink.height) && this.overhangOf(ink) <= PIE_OVERHANG;
  }

  /** How wide a label of that height may be until it reaches over a straight edge of its slice. */
  widthFor(height: number): number {
    const { startAngle, endAngle } = this._sector;
    const anchor = this._at(this._radius);
    if (endAngle - startAngle >= Math.PI) {
      return Number.POSITIVE_INFINITY;
    }
    const widths = [startAngle, endAngle].map((angle, index) => {
      const [alongX, alongY] = [Math.sin(angle), -Math.cos(angle)];
      const distance = (alongX * anchor.y - alongY * anchor.x) * (index === 0 ? 1 : -1);
      const room = 2 * (distance + PIE_BLANK_CORNER) - Math.abs(alongX) * height;
      return room / Math.max(Math.abs(alongY), Number.EPSILON);
    });
    return Math.min(...widths);
  }

  /** How far a label on the slice reaches beyond the rim or into the hole. */
  overhangOf({ width, height }: Size): number {
    const { innerRadius, outerRadius } = this._sector;
    const anchor = this._at(this._radius);
    const [x, y] = [Math.abs(anchor.x), Math.abs(anchor.y)];
    const farthest = Math.hypot(x + width / 2, y + height / 2);
    const nearest = Math.hypot(Math.max(x - width / 2, 0), Math.max(y - height / 2, 0));

    return Math.max(farthest - outerRadius, innerRadius - nearest, 0);
  }

  private _middleOf({ width, height }: Box): Point {
    const anchor = this._at(this._radius);

    if (this.mode === 'inside') {
      return anchor;
    }
    if (this.mode === 'line') {
      const shift = width / 2 + PIE_LABEL_GAP + PIE_LINE_OFFSET;
      return { x: anchor.x + this._side() * shift, y: anchor.y };
    }
    const { x, y } = this._at(this._radius + PIE_LABEL_GAP);
    const away = SECTORS.find(({ upTo }) => this._angle <= (upTo * Math.PI) / 8) ?? SECTORS[0];
    return { x: x + (away.x * width) / 2, y: y + (away.y * height) / 2 };
  }

  /** 1 on the right half, -1 on the left. */
  private _side(): number {
    return this._angle > 0 && this._angle <= Math.PI ? 1 : -1;
  }

  private _at(radius: number): Point {
    return { x: radius * Math.sin(this._angle), y: -radius * Math.cos(this._angle) };
  }
}

/** A distance beyond the rim is a share of the radius, or pixels. Any other means the middle. */
function radiusRatio(distance: DataLabelSettings['distance'], radius: number): number {
  const length = Number.parseFloat(String(distance));
  if (!(length >= 0)) {
    return MIDDLE;
  }
  return 1 + (String(distance).includes('px') ? length / (radius || 1) : length);
}

export default PiePlacement;
