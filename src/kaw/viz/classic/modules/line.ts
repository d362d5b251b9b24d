/*
 * Draws each series as one path through the places of its points and lays brighter segments over
 * the selected parts. Both drawings get their coordinates from placeOf, so they stay aligned for
 * either direction of the chart. A missing value has no place, which breaks the path and drops the
 * segments on both sides of it. Colour comes from the position of the series in _seriesData, and
 * the width from the checked property.
 */
import type { Point } from '../../chart/components/contracts.ts';
import SVG from '../../framework/common/util/SVG.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import type Transition from '../svg/Transition.ts';
import BaseLine, { type LinePoint } from './BaseLine.ts';
import directions from './plot/directions.ts';

interface Segment {
  from: Point;
  to: Point;
  place: number;
}

const WIDTH = { least: 1, usual: 2, most: 7 };

/** Lines from value to value, which break where one is missing. */
export class Line extends BaseLine {
  override get usualMarkerSize(): number {
    return 6;
  }

  override properties(values?: PropertyTree | null): unknown {
    const result = super.properties(values);
    const { width } = this._props;

    // The negated test also catches undefined and NaN. A width out of range is not clamped: 8
    // becomes 2, not 7. It runs after the base class has taken the values over, and a call without
    // values skips it.
    if (values !== undefined && !(width >= WIDTH.least && width <= WIDTH.most)) {
      this._props.width = WIDTH.usual;
    }
    return result;
  }

  /**
   * A missing value gives an empty list, so it adds nothing to the span, not even a zero.
   */
  spanOf({ val }: LinePoint): number[] {
    return val === null ? [] : [val];
  }

  placeOf(point: LinePoint): Point | null {
    const { scale } = this.axisOf(point);
    return point.val === null
      ? null
      : directions.pointOf(this.direction, scale(point.val), this.middleOf(point));
  }

  /**
   * With a duration the new paths are reached through a transition, which is returned to the
   * caller. Without one, or with 0, they are set at once and the list is empty.
   */
  drawSeries(group: NodeSelection, duration?: number): Transition[] {
    const lines = group
      .selectAll('.v-dataline')
      .join('path', this._seriesData, {
        class: 'v-dataline',
        fill: 'none',
        'stroke-linejoin': 'round',
        'stroke-linecap': 'round',
      })
      .attr('stroke', (_points, place) => this.strokeOf(place))
      .attr('stroke-width', this._props.width);
    const pathOf = (points: LinePoint[]) => this._pathThrough(points);

    if (duration) {
      return [lines.transition().duration(duration).attr('d', pathOf)];
    }
    lines.attr('d', pathOf);
    return [];
  }

  /** The way between selected neighbours. */
  drawBright(group: NodeSelection, selected: ReadonlySet<LinePoint>): void {
    const segments = this._seriesData.flatMap((points, place) =>
      points.slice(1).flatMap((point, before): Segment[] => {
        // The slice drops the first point, so the index in the shortened list is that of the
        // preceding point in the full one.
        const ends = [points[before], point];
        // An end that is not selected or has no value becomes null, and either is enough to leave
        // the segment out.
        const [from, to] = ends.map((end) => (selected.has(end) ? this.placeOf(end) : null));
        return from && to ? [{ from, to, place }] : [];
      }),
    );

    group
      .selectAll('line')
      .join('line', segments, { class: 'v-lightline', 'pointer-events': 'none' })
      .attr('x1', ({ from }) => from.x)
      .attr('y1', ({ from }) => from.y)
      .attr('x2', ({ to }) => to.x)
      .attr('y2', ({ to }) => to.y)
      .attr('stroke', ({ place }) => this.strokeOf(place))
      .attr('stroke-width', this._props.width);
  }

  /** A value between two gaps is a dot. */
  private _pathThrough(points: readonly LinePoint[]): string {
    // Gaps stay in the list as null, since the test for lone points below looks at the neighbours
    // by index.
    const places = points.map((point): [number, number] | null => {
      const place = this.placeOf(point);
      return place && [place.x, place.y];
    });
    // A lone place is doubled, giving a line of no length that the round caps show as a dot. For
    // 5, null, 7 both values are doubled, because an index beyond either end counts as a gap too.
    return SVG.outputPath(
      places.flatMap((place, index) =>
        place && !places[index - 1] && !places[index + 1] ? [place, place] : [place],
      ),
    );
  }
}

export default Line;
