import type { Box, Point, Size } from '../../../chart/components/contracts.ts';
import BoxIndex from '../../../chart/components/datalabels/BoxIndex.ts';
import type TextPen from '../plot/TextPen.ts';

/** Beside a label, and above or below it, where the value axis ends. */
const PADDING = { x: 6, y: 8 };
/** A smaller web has no labels. */
const LEAST_RADIUS = 30;
/** Long labels are cut rather than leave less than this share of the room to the web. */
const LEAST_SHARE = 0.7;
/** A part of a direction that is smaller counts as none. */
const NONE = 1e-6;

/** The spokes of a radar around its centre, which is the origin: clockwise from the top. */
export class RadarWeb {
  readonly radius: number;
  /** The middle of each label, with the width that it has. Those without room are missing. */
  readonly labels = new Map<number, Box>();
  private readonly _count: number;

  constructor({ width, height }: Size, texts: readonly string[], pen: TextPen) {
    const room = Math.min(width, height) / 2;

    this._count = texts.length;
    if (room < LEAST_RADIUS + pen.lineHeight) {
      this.radius = room;
      return;
    }
    const sizes = texts.map((text) => pen.measure(text));
    this.radius = Math.max(LEAST_SHARE * room, this._reachFor(sizes, width / 2, height / 2));
    this._placeLabels(sizes, width / 2);
  }

  at(spoke: number, distance: number): Point {
    const angle = (spoke / this._count) * 2 * Math.PI - Math.PI / 2;
    return { x: distance * Math.cos(angle), y: distance * Math.sin(angle) };
  }

  /** A line around the centre that bends at the spokes. Fewer than three of them can't hold one. */
  ring(distance: number): string {
    if (this._count < 3) {
      const arc = `A${distance},${distance} 0 0,1`;
      return `M0,${-distance}${arc} 0,${distance}${arc} 0,${-distance}Z`;
    }
    const corners = Array.from({ length: this._count }, (_, spoke) => this.at(spoke, distance));
    return `M${corners.map(({ x, y }) => `${x},${y}`).join('L')}Z`;
  }

  /** So that all labels stay within the plot. */
  private _reachFor(sizes: readonly Size[], rx: number, ry: number): number {
    const limits = sizes.flatMap(({ width, height }, spoke) => {
      const [x, y] = Object.values(this.at(spoke, 1)).map(Math.abs);
      return x > NONE
        ? [(rx - PADDING.x - width) / x, (ry - height / 2) / Math.max(y, NONE)]
        : [ry - PADDING.y - height];
    });
    return Math.min(rx, ry, ...limits);
  }

  private _placeLabels(sizes: readonly Size[], rx: number): void {
    const taken = new BoxIndex<number>();

    for (const [spoke, { width: wanted, height }] of sizes.entries()) {
      const end = this.at(spoke, this.radius);
      const isUpright = Math.abs(end.x) < NONE * this.radius;
      const width = Math.min(wanted, isUpright ? 2 * rx : rx - PADDING.x - Math.abs(end.x));
      const x = isUpright ? 0 : end.x + Math.sign(end.x) * (PADDING.x + width / 2);
      const y = isUpright ? end.y + Math.sign(end.y) * (PADDING.y + height / 2) : end.y;
      const box = { x: x - width / 2, y: y - height / 2, width, height };

      if (!taken.overlaps(box)) {
        taken.add(box, spoke);
        this.labels.set(spoke, { x, y, width, height });
      }
    }
  }
}

export default RadarWeb;
