import type { Box, Point } from '../../../chart/components/contracts.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';

/** A disc or ring that is seen from above at a slant, by its centre on the ground. */
export interface SolidView {
  x: number;
  y: number;
  rx: number;
  ry: number;
  /** The radius of the hole, as a share. */
  hole: number;
}

export interface SolidFace {
  kind: 'top' | 'side';
  path: string;
}

type Way = readonly [from: number, to: number];

const { PI } = Math;
const NEARLY_WHOLE = 2 * PI - 1e-4;
const NEAREST = PI / 2;
const FRONT: Way[] = [[0, PI]];
const BACK: Way[] = [
  [-PI, 0],
  [PI, 2 * PI],
];

/**
 * A slice that stands up to its height. Angles are clockwise: 0 points to the right, a half π to the
 * viewer. They run from the farthest point, at minus a half π, once around, so no slice lies across it.
 */
export class SolidSector {
  readonly startAngle: number;
  readonly endAngle: number;
  readonly height: number;
  private readonly _view: SolidView;

  constructor(startAngle: number, endAngle: number, height: number, view: SolidView) {
    this.startAngle = startAngle;
    this.endAngle = endAngle;
    this.height = height;
    this._view = view;
  }

  /** Sorts the farthest first, since nearer ones hide what is behind them. */
  static compare(a: SolidSector, b: SolidSector): number {
    return b._distance - a._distance;
  }

  /** In the order in which they cover each other. */
  faces(): SolidFace[] {
    const { hole } = this._view;

    return [
      this._level('side', 0),
      ...this._walls(1, BACK),
      ...this._cuts(true),
      ...(hole > 0 ? this._walls(hole, BACK) : []),
      ...this._cuts(false),
      ...this._walls(1, FRONT),
      this._level('top', this.height),
    ];
  }

  /** The middle of the top, where there is room for a label. */
  topBox(): Box {
    const { x, y, rx, ry, hole } = this._view;
    const share = (1 + hole) / 2;
    const angle = (this.startAngle + this.endAngle) / 2;
    const chord = 2 * share * Math.sin(Math.min(this.endAngle - this.startAngle, PI) / 2);
    const [width, height] = [rx, ry].map((radius) => radius * Math.min(chord, 1 - hole));

    return {
      x: x + share * rx * Math.cos(angle) - width / 2,
      y: y - this.height + share * ry * Math.sin(angle) - height / 2,
      width,
      height,
    };
  }

  /** Whether the slice is seen at this point of the picture, or hides what is there: some level of it is. */
  covers(point: Point): boolean {
    const { x, y, rx, ry, hole } = this._view;

    for (let level = 0; level <= this.height; level++) {
      const [across, down] = [(point.x - x) / rx, (point.y + level - y) / ry];
      const distance = Math.hypot(across, down);
      const angle = Math.atan2(down, across);
      const turned = angle < -NEAREST ? angle + 2 * PI : angle;
      const isBetween = turned >= this.startAngle && turned <= this.endAngle;

      if (isBetween && distance >= hole && distance <= 1) {
        return true;
      }
    }
    return false;
  }

  private get _distance(): number {
    return Math.max(this.startAngle - NEAREST, NEAREST - this.endAngle, 0);
  }

  private get _isWhole(): boolean {
    return this.endAngle - this.startAngle > NEARLY_WHOLE;
  }

  /** The whole disc starts where its front does, so that this is in one piece. */
  private get _way(): Way {
    return this._isWhole ? [0, 2 * PI] : [this.startAngle, this.endAngle];
  }

  /** The top or the bottom. */
  private _level(kind: SolidFace['kind'], level: number): SolidFace {
    const { hole } = this._view;
    const [start, end] = this._way;
    const outer = this._arc(1, start, end, level);
    const inner = hole > 0 ? this._arc(hole, end, start, level) : this._at(0, 0, level);

    if (!this._isWhole) {
      return { kind, path: `M${outer}L${inner}Z` };
    }
    return { kind, path: hole > 0 ? `M${outer}ZM${inner}Z` : `M${outer}Z` };
  }

  /** What stands on the rim, or around the hole, within a half of the disc. */
  private _walls(share: number, half: readonly Way[]): SolidFace[] {
    const [start, end] = this._way;

    return half
      .map(([from, to]): Way => [Math.max(from, start), Math.min(to, end)])
      .filter(([from, to]) => to > from)
      .map(([from, to]) =>
        side(this._arc(share, from, to, this.height), this._arc(share, to, from, 0)),
      );
  }

  /** Where the slice has been cut, of the sides that the viewer sees or of the others. */
  private _cuts(areTurnedAway: boolean): SolidFace[] {
    const { hole } = this._view;
    const [start, end] = this._way;
    const cuts = [
      { angle: start, isTurnedAway: Math.cos(start) > 0 },
      { angle: end, isTurnedAway: Math.cos(end) < 0 },
    ];

    return cuts
      .filter(({ isTurnedAway }) => !this._isWhole && isTurnedAway === areTurnedAway)
      .map(({ angle }) => {
        const [low, high] = [0, this.height].map((level) =>
          [hole, 1].map((share) => this._at(share, angle, level)),
        );
        return side(...low, ...high.reverse());
      });
  }

  private _at(share: number, angle: number, level: number): string {
    const { x, y, rx, ry } = this._view;
    const [across, down] = [share * rx * Math.cos(angle), share * ry * Math.sin(angle)];
    return `${NumberUtils.round(x + across)},${NumberUtils.round(y - level + down)}`;
  }

  /** Its first point and the way from there, in two steps, since one arc cannot go all around. */
  private _arc(share: number, from: number, to: number, level: number): string {
    const radii = [this._view.rx, this._view.ry].map((radius) => NumberUtils.round(share * radius));
    const steps = [(from + to) / 2, to].map(
      (angle) => `A${radii} 0 0,${to > from ? 1 : 0} ${this._at(share, angle, level)}`,
    );
    return this._at(share, from, level) + steps.join('');
  }
}

function side(...corners: string[]): SolidFace {
  return { kind: 'side', path: `M${corners.join('L')}Z` };
}

export default SolidSector;
