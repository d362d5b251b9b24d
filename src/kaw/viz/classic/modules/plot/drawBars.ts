import type { Box } from '../../../../ui/dom/Geometry.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type Transition from '../../svg/Transition.ts';
import VizBarSizeUtil from '../util/VizBarSizeUtil.ts';
import type BasePlot from './BasePlot.ts';
import type { BarPoint } from './clusters.ts';
import directions, { type Direction, type Extent } from './directions.ts';
import roundCorners, { type RoundMark, type Timing } from './roundCorners.ts';

/** A bar in pixels of the plot. */
export interface Bar extends Extent {
  point: BarPoint;
  /** Where the zero line is, seen from its start. */
  zero: number;
}

export interface BarLook {
  direction: Direction;
  /** The class of a category's group, and those of a bar, by its place there. */
  groupClass: string;
  pointClass(place: number): string;
  /** By the place of a bar in its group. */
  fills: readonly string[];
  isRound: boolean;
  /** New bars grow from the zero line, others from what they were. */
  isNew: boolean;
}

/** By category, and then by the place in its group. */
type Grid<T> = readonly (readonly T[])[];
type Nodes = NodeSelection<any, any>;
type Plot = Pick<BasePlot, '_rootSelection' | '_datashapesgroup' | '_suffix'>;

const SIDES = ['x', 'y', 'width', 'height'] as const;

/**
 * Draws clustered bars into the plot's group of shapes, and answers what they still wait for. With a timing
 * they are under way to their sizes.
 */
function drawBars(plot: Plot, bars: Grid<Bar>, look: BarLook, timing?: Timing): Transition[] {
  const { direction, isNew, isRound } = look;
  const rects = joinRects(plot._datashapesgroup!, bars, look);
  const boxes = bars.map((category) => category.map((bar) => boxOf(bar, direction)));

  if (timing && isNew) {
    const collapse = (bar: Bar) => boxOf(bar, direction, bar.zero, 0);
    resize(
      rects,
      bars.map((category) => category.map(collapse)),
    );
  }
  const marks = isRound ? roundMarks(rects, bars, direction) : [];
  const cutting = roundCorners(plot._rootSelection!, marks, plot._suffix, timing);

  if (!timing) {
    resize(rects, boxes);
    return cutting;
  }
  const movement = rects
    .transition()
    .delay((_point, place, category) => timing.delay(category * bars[0].length + place))
    .duration(timing.duration);
  resize(movement, boxes);
  return [...cutting, movement];
}

/** A group for each category, in it one for each bar, which stands where the bar begins. */
function joinRects(group: Nodes, bars: Grid<Bar>, look: BarLook): Nodes {
  const { direction, groupClass, fills, isNew } = look;
  const shapes = group
    .selectAll(`:scope > .${groupClass}`)
    .join('g', bars, { class: groupClass })
    .selectAll(':scope > .v-datashape')
    .data((category: Bar[]) => category.map(({ point }) => point));

  shapes.exit().remove();
  shapes.enter().append('g', { class: 'v-datashape' }).append('rect');
  shapes.attr('transform', (_point, place, category) => {
    const { x, y } = directions.boxOf(direction, bars[category][place]);
    return `translate(${x},${y})`;
  });

  const rects = shapes
    .select('rect')
    .attr('fill', (_point, place) => fills[place])
    .attr('clip-path', null);
  if (isNew) {
    rects
      .attr('class', (_point, place) => look.pointClass(place))
      .attr('fill-opacity', 1)
      .attr('stroke', 'none');
  }
  return rects.attr('shape-rendering', (_point, place, category) =>
    bars[category][place].thickness > 1 ? 'crispEdges' : null,
  );
}

/** In the coordinates of the bar's own group. */
function boxOf({ length, thickness }: Bar, direction: Direction, start = 0, extent = length): Box {
  return directions.boxOf(direction, {
    start,
    length: extent,
    side: 0,
    thickness: VizBarSizeUtil.fixDecimal(thickness),
  });
}

function resize(target: Pick<Nodes, 'attr'> | Transition<any, any>, boxes: Grid<Box>): void {
  for (const side of SIDES) {
    (target as Nodes).attr(side, (_point, place, category) => boxes[category][place][side]);
  }
}

/** The cut reaches beyond the bar at the zero line, so that the corners there stay. */
function roundMarks(rects: Nodes, bars: Grid<Bar>, direction: Direction): RoundMark[] {
  const marks: RoundMark[] = [];

  rects.each((_point, place, category, node) => {
    const bar = bars[category][place];
    const { thickness, length, zero } = bar;
    const radius = Math.log2(thickness);
    const around = (start: number, extent: number) =>
      directions.boxOf(direction, {
        start: zero > 0 ? start : start - radius,
        length: length > 0 ? extent + radius : 0,
        side: 0,
        thickness,
      });
    const present = (name: string) => Number(node.getAttribute(name));

    marks.push({
      node,
      key: `${place}-${category}`,
      radius,
      from: around(present(direction.along), present(direction.length)),
      to: around(0, length),
    });
  });
  return marks;
}

export default drawBars;
