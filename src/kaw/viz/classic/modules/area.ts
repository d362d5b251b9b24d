import type { Point, Size } from '../../chart/components/contracts.ts';
import AreaBands, { type BandPlace } from '../../chart/components/util/AreaBands.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { Interval } from '../svg/continuousScale.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import type Transition from '../svg/Transition.ts';
import BaseLine, { type LinePoint } from './BaseLine.ts';
import axisSeries from './plot/axisSeries.ts';
import directions from './plot/directions.ts';
import type { MarkLook } from './plot/markStates.ts';
import stackValues from './plot/stackValues.ts';
import toShares from './plot/toShares.ts';

/** Where a band begins and ends at a place across it, along the values. */
interface Slice {
  middle: number;
  ends: Interval;
}

/**
 * A band for each series, stacked on the side of zero on which its values are; the last is next to it. A missing
 * value takes no room.
 */
export class Area extends BaseLine {
  /** What a point covers in the stack of its category. */
  private readonly _spans = new WeakMap<LinePoint, Interval>();
  /** By series, as they were last drawn. */
  private _bands: BandPlace[][] = [];

  override get usualMarkerSize(): number {
    return 4;
  }

  override properties(values?: PropertyTree | null): unknown {
    const result = super.properties(values);
    this._props.marker.shape = 'circle';
    return result;
  }

  override get markLook(): MarkLook {
    return { ...super.markLook, border: '#FFFFFF' };
  }

  override stack(series: readonly LinePoint[][]): Interval {
    const tips = [...(series[0]?.keys() ?? [])].flatMap((category) => {
      const points = series.map((ofSeries) => ofSeries[category]);
      if (this.isPercentage()) {
        toShares(points);
      }
      return stackValues(points.toReversed()).map(({ point, from, to }) => {
        this._spans.set(point, [from, to]);
        return { val: to };
      });
    });
    return this.isPercentage() ? [0, 1] : axisSeries.endsOf(tips);
  }

  spanOf(point: LinePoint): Interval {
    return this._spans.get(point)!;
  }

  placeOf(point: LinePoint): Point | null {
    return point.val === null ? null : this._bandPlaceOf(point);
  }

  drawSeries(group: NodeSelection, duration?: number): Transition[] {
    this._bands = this._seriesData.map((points) => points.map((point) => this._bandPlaceOf(point)));
    for (const axis of [0, 1]) {
      const bands = this._bands.filter(
        (_, place) => this._seriesData[place][0]?.valueAxis === axis,
      );
      AreaBands.bend(bands, this.direction.isLying);
    }
    const areas = group
      .selectAll('.v-areabg')
      .join('path', this._seriesData, { class: 'v-areabg' })
      .attr('fill', (_points, place) => this._fillOfArea(place))
      .attr('stroke', (_points, place) => this.strokeOf(place));
    const pathOf = (points: LinePoint[], place: number) =>
      points.some(({ val }) => val !== null)
        ? pathAlong(AreaBands.outline(this._bands[place]))
        : '';

    if (duration) {
      return [areas.transition().duration(duration).attr('d', pathOf)];
    }
    areas.attr('d', pathOf);
    return [];
  }

  /**
   * From the marker of a point to the middle of a label of this size that lies wholly within the band of
   * the point; null where there is no room for it.
   */
  labelShift(point: LinePoint, { width, height }: Size): Point | null {
    const { isLying, along } = this.direction;
    const [depth, half] = isLying ? [width, height / 2] : [height, width / 2];
    const band = this._bands.find((_, place) => this._seriesData[place][point.x] === point) ?? [];
    const slices = band
      .flatMap((place) => [place, ...(place.bends ?? [])])
      .map((place) => this._sliceAt(place));
    const own = this._bandPlaceOf(point);

    // at the ends of the band it moves inwards
    const inwards = point.x === 0 ? half : point.x === band.length - 1 ? -half : 0;
    const middle = this.middleOf(point) + inwards;
    const room = roomBetween(slices, middle - half, middle + half);

    return room && room[1] - room[0] >= depth
      ? directions.pointOf(this.direction, (room[0] + room[1]) / 2 - own[along], inwards)
      : null;
  }

  /** The part of its band that is nearer to a selected point than to its neighbours. */
  drawBright(group: NodeSelection, selected: ReadonlySet<LinePoint>): void {
    const pieces = this._seriesData.flatMap((points, place) =>
      points.flatMap((point, category) =>
        selected.has(point) ? { place, path: pieceOf(this._bands[place], category) } : [],
      ),
    );

    group
      .selectAll('.v-areashape')
      .join('path', pieces, { class: 'v-areashape', 'pointer-events': 'none' })
      .attr('d', ({ path }) => path)
      .attr('fill', ({ place }) => this._fillOfArea(place))
      .attr('stroke', ({ place }) => this.strokeOf(place));
  }

  /** A selected point stands out by itself. */
  override highlight(nodes: Element | readonly Element[], isHover = false): void {
    if (!isHover && [nodes].flat().length > 0) {
      this.dim(true);
    }
    super.highlight(nodes, isHover);
  }

  private _fillOfArea(place: number): string {
    const { drawingEffect, orientation } = this._props;
    return this._effectManager.register({
      drawingEffect,
      fillColor: this.colorOf(place),
      direction: orientation,
      graphType: 'rectangle',
    });
  }

  private _bandPlaceOf(point: LinePoint): BandPlace {
    const { scale } = this.axisOf(point);
    const [base, tip] = this.spanOf(point).map(scale);
    const middle = this.middleOf(point);

    return this.direction.isLying
      ? { x: tip, y: middle, width: tip - base, height: 0 }
      : { x: middle, y: tip, width: 0, height: base - tip };
  }

  private _sliceAt({ x, y, width, height }: BandPlace): Slice {
    return this.direction.isLying
      ? { middle: y, ends: [x - width, x] }
      : { middle: x, ends: [y + height, y] };
  }
}

function pathAlong(rings: readonly number[][][]): string {
  return rings.map((ring) => `M${ring.join('L')}Z`).join('');
}

function pieceOf(band: readonly BandPlace[], category: number): string {
  const [before, own, after] = [-1, 0, 1].map((step) => band[category + step]);
  return pathAlong(AreaBands.outlineOfShare(own, before, after));
}

/** What all of a band has in common between two places across it; nothing where it does not reach so far. */
function roomBetween(slices: readonly Slice[], from: number, to: number): Interval | null {
  const cutAt = (place: number): Slice | undefined => {
    const after = slices.findIndex(({ middle }) => middle >= place);
    const [before, next] = [slices[after - 1] ?? slices[after], slices[after]];
    if (after < 0 || before.middle > place) {
      return undefined;
    }
    const share = (place - before.middle) / (next.middle - before.middle || 1);
    const mix = (end: 0 | 1) => before.ends[end] + share * (next.ends[end] - before.ends[end]);
    return { middle: place, ends: [mix(0), mix(1)] };
  };
  const [first, last] = [cutAt(from), cutAt(to)];
  if (!first || !last) {
    return null;
  }
  const cuts = [first, ...slices.filter(({ middle }) => middle > from && middle < to), last];
  return [
    Math.max(...cuts.map(({ ends }) => Math.min(...ends))),
    Math.min(...cuts.map(({ ends }) => Math.max(...ends))),
  ];
}

export default Area;
