import type { ContinuousScale } from '../../svg/continuousScale.ts';
import NodeSelection from '../../svg/NodeSelection.ts';
import type { BoxPoint, BoxStatistics } from './boxStatistics.ts';
import directions, { type Direction, type Extent } from './directions.ts';

/** Where a box lies across the values, and what these are in pixels. */
export interface BoxPlace extends Pick<Extent, 'side' | 'thickness'> {
  direction: Direction;
  scale: ContinuousScale;
}

type Group = NodeSelection<any, any>;

const OUTLIER_RADIUS = 4;
const LINE = { stroke: '#000000', 'stroke-width': 1, 'shape-rendering': 'crispEdges' };
const CONNECTOR = { ...LINE, stroke: '#808080' };

/**
 * Draws the parts of a box into its group: whiskers with a line at their ends, the box between the
 * quartiles with its median, and the outliers. `boxStates` gives them their colours.
 */
function drawBox(node: SVGElement, { values, outliers }: BoxStatistics, place: BoxPlace): void {
  const group = NodeSelection.of(node);
  group.selectAll(':scope > *').remove();
  if (!values) {
    return;
  }

  const { Maximum: maximum, '3Quartile': third, '1Quartile': first, Minimum: minimum } = values;
  const [start, end] = [place.side, place.side + place.thickness];

  drawWhisker(group, place, 'low', first, minimum);
  drawWhisker(group, place, 'high', third, maximum);
  drawRect(group, place, { class: 'v-quartile' }, [third, first], 1);
  drawLine(group, place, { ...LINE, class: 'v-boxplotmidline' }, values.Median, [start, end]);
  for (const { val } of outliers) {
    const { x, y } = directions.pointOf(place.direction, place.scale(val), (start + end) / 2);
    group.append('circle', { class: 'v-outliers', cx: x, cy: y, r: OUTLIER_RADIUS });
  }
}

/** It can be pointed at over the whole thickness of the box. */
function drawWhisker(
  group: Group,
  place: BoxPlace,
  name: 'low' | 'high',
  quartile: BoxPoint,
  tip: BoxPoint,
): void {
  const { direction, scale, side, thickness } = place;
  const [along, across] = direction.isLying
    ? ['horizontal', 'vertical']
    : ['vertical', 'horizontal'];
  const middle = side + thickness / 2;
  const [from, to] = [quartile, tip].map(({ val }) =>
    directions.pointOf(direction, scale(val), middle),
  );

  drawRect(
    group,
    place,
    { class: `v-rect${name}whisker`, 'fill-opacity': 0 },
    name === 'low' ? [quartile, tip] : [tip, quartile],
  );
  group.append('line', {
    ...CONNECTOR,
    ...{ class: `v-line${along}${name}whisker v-innerwhisker` },
    ...{ x1: from.x, y1: from.y, x2: to.x, y2: to.y },
  });
  drawLine(group, place, { ...LINE, class: `v-line${across}${name}whisker` }, tip, [
    middle - thickness / 4,
    middle + thickness / 4,
  ]);
}

/** Between two values, of which the upper one comes first. */
function drawRect(
  group: Group,
  { direction, scale, side, thickness }: BoxPlace,
  attributes: Record<string, string | number>,
  values: readonly [upper: BoxPoint, lower: BoxPoint],
  leastLength = 0,
): void {
  const ends = values.map(({ val }) => scale(val));
  const length = Math.max(Math.abs(ends[0] - ends[1]), leastLength);
  const box = directions.boxOf(direction, { start: Math.min(...ends), length, side, thickness });

  group.append('rect', { ...attributes, ...box }).datum(values);
}

/** Across the box, at a value. */
function drawLine(
  group: Group,
  { direction, scale }: BoxPlace,
  attributes: Record<string, string | number>,
  { val }: BoxPoint,
  [start, end]: readonly [number, number],
): void {
  const [from, to] = [start, end].map((across) =>
    directions.pointOf(direction, scale(val), across),
  );
  group.append('line', { ...attributes, x1: from.x, y1: from.y, x2: to.x, y2: to.y });
}

export default drawBox;
