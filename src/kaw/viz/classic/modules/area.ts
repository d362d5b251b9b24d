import type { Point, Size } from '../../chart/components/contracts.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { Interval } from '../svg/continuousScale.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import type Transition from '../svg/Transition.ts';
import BaseLine, { type LinePoint } from './BaseLine.ts';
import directions from './plot/directions.ts';
import type { MarkLook } from './plot/markStates.ts';
import toShares from './plot/toShares.ts';

/** Where a band begins and ends in a category, along the values. */
interface Slice {
  middle: number;
  ends: Interval;
}

/** A band for each series. They are stacked, with the first on top; a missing value takes no room. */
export class Area extends BaseLine {
  /** What a point covers in the stack of its category. */
  private readonly _spans = new WeakMap<LinePoint, Interval>();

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
    const ends: Interval = [0, 0];

    for (const category of series[0]?.keys() ?? []) {
      const points = series.map((ofSeries) => ofSeries[category]);
      let sum = 0;

      if (this.isPercentage()) {
        toShares(points);
      }
      for (const point of points.toReversed()) {
        const start = sum;
        sum += point.val ?? 0;
        this._spans.set(point, [start, sum]);
        ends[0] = Math.min(ends[0], sum);
        ends[1] = Math.max(ends[1], sum);
      }
    }
    return this.isPercentage() ? [0, 1] : ends;
  }

  spanOf(point: LinePoint): Interval {
    return this._spans.get(point)!;
  }

  placeOf(point: LinePoint): Point | null {
    const { middle, ends } = this._sliceOf(point);
    return point.val === null ? null : directions.pointOf(this.direction, ends[1], middle);
  }

  drawSeries(group: NodeSelection, duration?: number): Transition[] {
    const areas = group
      .selectAll('.v-areabg')
      .join('path', this._seriesData, { class: 'v-areabg' })
      .attr('fill', (_points, place) => this._fillOfArea(place))
      .attr('stroke', (_points, place) => this.strokeOf(place));
    const pathOf = (points: LinePoint[]) =>
      points.some(({ val }) => val !== null)
        ? this._outline(points.map((point) => this._sliceOf(point)))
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
    const { isLying } = this.direction;
    const [depth, half] = isLying ? [width, height / 2] : [height, width / 2];
    const points = this._seriesData.find((series) => series[point.x] === point) ?? [];
    const slices = points.map((one) => this._sliceOf(one));
    const own = this._sliceOf(point);

    // at the ends of the band it moves inwards
    const inwards = point.x === 0 ? half : point.x === points.length - 1 ? -half : 0;
    const middle = own.middle + inwards;
    const room = roomBetween(slices, middle - half, middle + half);

    return room && room[1] - room[0] >= depth
      ? directions.pointOf(this.direction, (room[0] + room[1]) / 2 - own.ends[1], inwards)
      : null;
  }

  /** The part of its band that is nearer to a selected point than to its neighbours. */
  drawBright(group: NodeSelection, selected: ReadonlySet<LinePoint>): void {
    const pieces = this._seriesData.flatMap((points, place) =>
      points.flatMap((point, category) =>
        selected.has(point) ? { place, path: this._outline(this._piece(points, category)) } : [],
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

  private _sliceOf(point: LinePoint): Slice {
    const { scale } = this.axisOf(point);
    const [start, end] = this.spanOf(point);
    return { middle: this.middleOf(point), ends: [scale(start), scale(end)] };
  }

  private _piece(points: readonly LinePoint[], category: number): Slice[] {
    const own = this._sliceOf(points[category]);
    const halfWayTo = (neighbour: LinePoint | undefined): Slice[] => {
      if (!neighbour) {
        return [];
      }
      const other = this._sliceOf(neighbour);
      const between = (a: number, b: number) => (a + b) / 2;
      return [
        {
          middle: between(own.middle, other.middle),
          ends: [between(own.ends[0], other.ends[0]), between(own.ends[1], other.ends[1])],
        },
      ];
    };
    return [...halfWayTo(points[category - 1]), own, ...halfWayTo(points[category + 1])];
  }

  /** Along the ends of the slices, and back along their starts. */
  private _outline(slices: readonly Slice[]): string {
    const corners = [
      ...slices.map(({ middle, ends }) => [ends[1], middle]),
      ...slices.toReversed().map(({ middle, ends }) => [ends[0], middle]),
    ].map(([along, across]) => directions.pointOf(this.direction, along, across));

    return corners.length > 0 ? `M${corners.map(({ x, y }) => `${x},${y}`).join('L')}Z` : '';
  }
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
