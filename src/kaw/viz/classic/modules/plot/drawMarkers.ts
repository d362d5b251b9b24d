import type { Point } from '../../../chart/components/contracts.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type Transition from '../../svg/Transition.ts';
import markerPath from '../../util/markerPath.ts';
import markStates, { type MarkLook } from './markStates.ts';

/** A marker around the place of its data point. */
export interface Marker<P> extends Point {
  point: P;
  shape: string;
  width: number;
  height: number;
  fill: string;
}

export interface MarkerOptions<P> {
  /** Tells which marker was which data point's before. */
  key(point: P): string;
  look: MarkLook;
  /** All markers are as if new. */
  isNew: boolean;
  /** In milliseconds, for markers that move from where they were. */
  duration?: number | undefined;
  /** From where new markers come then; otherwise they are in their places. */
  origin?: Point;
}

/** Draws a marker for each data point, in a group of its own that stands where the value is. */
function drawMarkers<P>(
  parent: NodeSelection,
  markers: readonly Marker<P>[],
  { key, look, isNew, duration, origin }: MarkerOptions<P>,
): Transition[] {
  const placeOf = ({ x, y }: Point) => `translate(${x},${y})`;
  const groups = parent
    .selectAll(':scope > .v-marker')
    .data(markers, (marker: Marker<P>) => key(marker.point));
  const plain = { class: 'v-datapoint', ...markStates.plain(look) };

  groups.exit().remove();
  const entered = groups.enter().append('g', { class: 'v-marker v-datashape' });
  entered.append('path', plain);
  entered.attr('transform', (marker) => placeOf(origin ?? marker));
  groups.order();

  const paths = groups.select('path');
  if (isNew) {
    for (const [name, value] of Object.entries(plain)) {
      paths.attr(name, value);
    }
  }
  paths
    .attr('fill', ({ fill }) => fill)
    .attr('d', ({ shape, width, height }) =>
      markerPath({ type: shape, rx: width / 2, ry: height / 2 }),
    )
    .datum(({ point }) => point);

  if (!duration) {
    groups.attr('transform', placeOf);
    return [];
  }
  return [groups.transition().duration(duration).attr('transform', placeOf)];
}

export default drawMarkers;
