import SVG from '../../../framework/common/util/SVG.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type Transition from '../../svg/Transition.ts';
import VizBarSizeUtil from '../util/VizBarSizeUtil.ts';
import type BasePlot from './BasePlot.ts';
import directions, { type Direction, type Extent } from './directions.ts';
import moveBoxes, { type Way } from './moveBoxes.ts';
import roundCorners, { type RoundMark } from './roundCorners.ts';

/** A bar in pixels of the plot. */
export interface Bar extends Extent {
  /** What its mark is bound to. */
  point: { ctx: unknown; fillColor?: string };
  /** Where it is nearest to the zero line, seen from its start: 0 or its length. */
  foot: number;
  /** Other bars lie beyond it, so its corners stay as they are. */
  isCovered?: boolean;
}

export interface BarLook {
  direction: Direction;
  /** The class of a category's group, and those of a bar, by its place there. */
  groupClass: string;
  pointClass(place: number): string;
  /** By the place of a bar in its group. */
  fills: readonly string[];
  isRound: boolean;
}

/** How bars come to their places: new ones grow, others go there from where they were. */
export interface BarMotion {
  /** What a new bar covers before, step by step. */
  growthOf(bar: Bar, category: number, place: number): Extent[];
  /** In milliseconds, before a bar begins, by its position among all. */
  delayOf(position: number): number;
  /** In milliseconds, for each step. */
  duration: number;
}

/** By category, and then by the place in its group. */
type Grid<T> = readonly (readonly T[])[];
type Plot = Pick<BasePlot, '_rootSelection' | '_datashapesgroup' | '_suffix' | 'isNewDrawing'>;

/**
 * Draws bars into the plot's group of shapes, and answers what they still wait for. Without a motion they
 * are in their places at once.
 */
function drawBars(plot: Plot, bars: Grid<Bar>, look: BarLook, motion?: BarMotion): Transition[] {
  const isNew = plot.isNewDrawing();
  const present = motion && !isNew ? extentsIn(plot._datashapesgroup!, look.direction) : null;
  const rects = joinRects(plot._datashapesgroup!, bars, look, isNew);
  const ways = new Map<Element, Way>();
  const marks: RoundMark[] = [];

  rects.each((_point, place, category, node) => {
    const bar = bars[category][place];
    const before = motion && (present?.get(node) ?? motion.growthOf(bar, category, place));
    const extents = [...(before ?? []), bar].map((extent) => relativeTo(bar, extent));
    const delay = motion?.delayOf(category * bars[0].length + place) ?? 0;
    const boxesOf = (shape: (extent: Extent) => Extent) =>
      extents.map((extent) => directions.boxOf(look.direction, shape(extent)));

    ways.set(node, { delay, boxes: boxesOf(drawnExtent) });
    if (look.isRound && !bar.isCovered) {
      const radius = Math.log2(bar.thickness);
      const boxes = boxesOf((extent) => cutOf(extent, bar, radius));
      marks.push({ node, key: `${place}-${category}`, radius, delay, boxes });
    }
  });

  const duration = motion?.duration;
  return [
    ...roundCorners(plot._rootSelection!, marks, plot._suffix, duration),
    ...moveBoxes(rects, ways, duration),
  ];
}

/** A group for each category, in it one for each bar, which stands where the bar begins. */
function joinRects(
  group: NodeSelection,
  bars: Grid<Bar>,
  look: BarLook,
  isNew: boolean,
): NodeSelection {
  const { direction, groupClass, fills } = look;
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

/** What the bars cover now, which may be on their way. */
function extentsIn(group: NodeSelection, direction: Direction): Map<Element, Extent[]> {
  const rects = group.selectAll('.v-datashape > rect').nodes();

  return new Map(
    rects.map((rect) => {
      const origin = SVG.translationOf(rect.parentElement!);
      const numberOf = (name: string) => Number(rect.getAttribute(name));
      const { along, across, length, thickness } = direction;
      return [
        rect,
        [
          {
            start: origin[along] + numberOf(along),
            length: numberOf(length),
            side: origin[across] + numberOf(across),
            thickness: numberOf(thickness),
          },
        ],
      ];
    }),
  );
}

/** In the coordinates of the bar's own group. */
function relativeTo(bar: Bar, { start, length, side, thickness }: Extent): Extent {
  return { start: start - bar.start, length, side: side - bar.side, thickness };
}

function drawnExtent(extent: Extent): Extent {
  return { ...extent, thickness: VizBarSizeUtil.fixDecimal(extent.thickness) };
}

/** It reaches beyond the bar at its foot, so that the corners there stay. */
function cutOf(extent: Extent, bar: Bar, radius: number): Extent {
  return {
    ...extent,
    start: bar.foot > 0 ? extent.start : extent.start - radius,
    length: bar.length > 0 ? extent.length + radius : 0,
  };
}

export default drawBars;
