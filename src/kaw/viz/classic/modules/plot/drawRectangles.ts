import type NodeSelection from '../../svg/NodeSelection.ts';
import type Transition from '../../svg/Transition.ts';
import markStates from './markStates.ts';
import type RangePlot from './RangePlot.ts';
import type { RangeMark } from './RangePlot.ts';

const DURATION = 1000;
/** A browser paints each half transparent group by itself, again and again: 90,000 would hold the page for a minute. */
const MAX_ANIMATED = 5000;

/**
 * Draws a rectangle for each mark, in a group of its own that stands at its corner. New ones appear
 * gradually, others go there from where they were.
 */
function drawRectangles(
  plot: RangePlot,
  marks: readonly (RangeMark & { color: string })[],
  wantsAnimation: boolean,
): Transition[] {
  const isAnimated = wantsAnimation && marks.length <= MAX_ANIMATED;
  const plain = { class: 'v-datapoint', ...markStates.plain(plot.markLook) };
  const groups = plot
    ._datashapesgroup!.selectAll(':scope > .v-datashape')
    .join('g', marks, { class: 'v-datashape' });
  const rects = groups.selectAll('rect').join('rect', (mark) => [mark], plain);
  const isNew = plot.isNewDrawing();

  rects.attr('fill', ({ color }) => plot.fillOf(color)).attr('shape-rendering', 'crispEdges');
  if (isNew) {
    for (const [name, value] of Object.entries(plain)) {
      rects.attr(name, value);
    }
  }
  if (isNew || !isAnimated) {
    place(groups, rects);
    groups.attr('opacity', isAnimated ? 0 : null);
  }
  if (!isAnimated) {
    return [];
  }
  const shift = groups.transition().duration(DURATION);
  const stretch = rects.transition().duration(DURATION);
  place(shift, stretch);
  return [shift.attr('opacity', 1), stretch];
}

// biome-ignore lint/suspicious/noExplicitAny: the groups and the rectangles in them, which have the same data
type Target = NodeSelection | Transition<any, any>;

function place(groups: Target, rects: Target): void {
  groups.attr('transform', ({ box }: RangeMark) => `translate(${box.x},${box.y})`);
  rects.attr('width', ({ box }: RangeMark) => box.width);
  rects.attr('height', ({ box }: RangeMark) => box.height);
}

export default drawRectangles;
