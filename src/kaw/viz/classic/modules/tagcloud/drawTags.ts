/*
 * Joins the tags to groups in the plot, each holding one text, and returns the transitions that
 * were started, or an empty list when nothing is animated.
 */
import type NodeSelection from '../../svg/NodeSelection.ts';
import type Transition from '../../svg/Transition.ts';
import Constants from '../../util/Constants.ts';
import type { Tag } from './types.ts';

const DURATION = 600;

/** Draws the words that have a place. Those that were there go where they are to be, others appear. */
function drawTags(
  holder: NodeSelection,
  tags: Tag[],
  font: string,
  isAnimated: boolean,
): Transition[] {
  // The key uses the uncut word, so a word that is cut differently after a resize keeps its
  // element. The row number keeps equal words apart.
  const groups = holder
    .selectAll(':scope > .v-tag')
    .data(tags, ({ order, originalWord }) => `${order} ${originalWord}`);
  const placeOf = ({ x, y }: Tag) => `translate(${x},${y})`;

  groups.exit().remove();
  groups
    .enter()
    .append('g', { class: 'v-tag' })
    .attr('transform', placeOf)
    .attr('opacity', isAnimated ? 0 : null)
    .append('text', { class: Constants.CSS.CLASS.DATAPOINT, 'font-family': font });
  // Grounds were measured for the old text and size, so they go; the plain class set below also
  // ends a selection.
  groups.selectAll('.v-hoverline').remove();
  groups
    .select('text')
    .text(({ word }) => word.val)
    .attr('class', Constants.CSS.CLASS.DATAPOINT)
    .attr('transform', ({ rotate }) => (rotate ? `rotate(${rotate})` : null))
    .attr('fill', ({ originalColor }) => originalColor!)
    .attr('fill-opacity', 1)
    .attr('font-size', ({ fontSize }) => `${fontSize}px`);

  if (isAnimated) {
    return [groups.transition().duration(DURATION).attr('transform', placeOf).attr('opacity', 1)];
  }
  groups.attr('transform', placeOf).attr('opacity', null);
  return [];
}

export default drawTags;
