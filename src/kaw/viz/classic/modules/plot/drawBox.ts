import type { ContinuousScale } from '../../svg/continuousScale.ts';
import NodeSelection from '../../svg/NodeSelection.ts';
import type { BoxPoint, BoxStatistics } from './boxStatistics.ts';
import directions, { type Direction, type Extent } from './directions.ts';

/** Where a box lies across the values, and what these are in pixels. */
export interface BoxPlace extends Pick<Extent, 'side' | 'thickness'> {
  direction: Direction;
  scale: ContinuousScale;
}

type Ends = readonly [upper: BoxPoint, lower: BoxPoint];

const OUTLIER_RADIUS = 4;
const LINE = { stroke: '#000000', 'stroke-width': 1, 'shape-rendering': 'crispEdges' };
const CONNECTOR = { ...LINE, stroke: '#808080' };

/**
 * Draws the parts of a box into its group: whiskers with a line at their ends, the box between the
 * quartiles with its median, and the outliers. `boxStates` gives them their colours. The parts stay where
 * they can, since a finger that lies on one is lost with it.
 */
function drawBox(node: SVGElement, { values, outliers }: BoxStatistics, place: BoxPlace): void {
  const group = NodeSelection.of(node);
  if (!values) {
    group.selectAll(':scope > *').remove();
    return;
  }

  const { Maximum: maximum, '3Quartile': third, '1Quartile': first, Minimum: minimum } = values;
  const [start, end] = [place.side, place.side + place.thickness];

  drawWhisker(group, place, 'low', first, minimum);
  drawWhisker(group, place, 'high', third, maximum);
  drawRect(group, place, 'v-quartile', [third, first], 1);
  drawLine(group, place, 'v-boxplotmidline', values.Median, [start, end]);

  const centers = outliers.map(({ val }) =>
    directions.pointOf(place.direction, place.scale(val), (start + end) / 2),
  );
  group
    .selectAll(':scope > .v-outliers')
    .join('circle', centers)
    .attr('class', 'v-outliers')
    .attr('cx', ({ x }) => x)
    .attr('cy', ({ y }) => y)
    .attr('r', OUTLIER_RADIUS);
}

/** It can be pointed at over the whole thickness of the box. */
function drawWhisker(
  group: NodeSelection,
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
  const ends: Ends = name === 'low' ? [quartile, tip] : [tip, quartile];

  drawRect(group, place, `v-rect${name}whisker`, ends).attr('fill-opacity', 0);
  drawPart(group, 'line', `v-line${along}${name}whisker v-innerwhisker`, {
    ...CONNECTOR,
    ...{ x1: from.x, y1: from.y, x2: to.x, y2: to.y },
  });
  drawLine(group, place, `v-line${across}${name}whisker`, tip, [
    middle - thickness / 4,
    middle + thickness / 4,
  ]);
}

/** Between two values. */
function drawRect(
  group: NodeSelection,
  { direction, scale, side, thickness }: BoxPlace,
  classes: string,
  values: Ends,
  leastLength = 0,
): NodeSelection {
  const ends = values.map(({ val }) => scale(val));
  const length = Math.max(Math.abs(ends[0] - ends[1]), leastLength);
  const box = directions.boxOf(direction, { start: Math.min(...ends), length, side, thickness });

  return drawPart(group, 'rect', classes, { ...box }).datum(values);
}

/** Across the box, at a value. */
function drawLine(
  group: NodeSelection,
  { direction, scale }: BoxPlace,
  classes: string,
  { val }: BoxPoint,
  [start, end]: readonly [number, number],
): void {
  const [from, to] = [start, end].map((across) =>
    directions.pointOf(direction, scale(val), across),
  );
  drawPart(group, 'line', classes, { ...LINE, x1: from.x, y1: from.y, x2: to.x, y2: to.y });
}

/** The one with these classes, which has no others afterwards. */
function drawPart(
  group: NodeSelection,
  tag: 'line' | 'rect',
  classes: string,
  attributes: Readonly<Record<string, string | number>>,
): NodeSelection {
  const present = group.select(`:scope > .${classes.replaceAll(' ', '.')}`);
  const part = present.isEmpty() ? group.append(tag) : present;

  for (const [name, value] of Object.entries({ ...attributes, class: classes })) {
    part.attr(name, value);
  }
  return part;
}

export default drawBox;
