/*
 * Turns an arrangement that is already worked out into SVG, and can run again on the same content,
 * since its joins reuse, add and remove elements. Label, place and row are matched by index alone,
 * so places must follow the labels from the first without a gap. Texts, shapes and fills come from
 * the callbacks of the look, which keeps options and fonts out of here.
 */
import type NodeSelection from '../../../svg/NodeSelection.ts';
import markerPath from '../../../util/markerPath.ts';
import constants from '../constants.ts';
import LegendArea from '../LegendArea.ts';
import type { LegendLabel } from '../types.ts';
import type { Arrangement, Lengths } from './types.ts';

const { INDENT } = constants;

export interface ItemLook {
  lengths: Lengths;
  /** Of a text whose middle is the middle of the line. */
  baseline: number;
  textOf(label: LegendLabel): string;
  shapeOf(index: number): string;
  fillOf(index: number): string;
  /** Cuts a text that is longer than the room for it; its own length may be known. */
  write(node: Element, text: string, room: number, width?: number): void;
}

/** Draws the items that have a place, with the members above their groups. */
function drawItems(
  content: NodeSelection,
  labels: readonly LegendLabel[],
  { places, headers, dots }: Arrangement,
  look: ItemLook,
): void {
  const { text, row, textStart } = look.lengths;
  // With a text of 12 and a row of 18 this is 3: a bound spans -3 to 15, where that of the next
  // row begins.
  const margin = (row - text) / 2;
  const rows = content.selectAll(':scope > .v-row').data(labels.slice(0, places.length));

  rows.exit().remove();
  const entered = rows.enter().append('g');
  entered.append('rect', { class: 'v-legend-bound', fill: 'transparent' });
  entered.append('path', { class: 'v-legend-marker' });
  entered.append('text');

  rows
    .attr('class', (_label, index) => `v-row ID_${index} ${LegendArea.ITEM}`)
    .attr('transform', (_label, index) => `translate(${places[index].x},${places[index].y})`);
  // In a narrow column textWidth can be negative, and a rect must not have a negative width.
  rows
    .select('rect')
    .attr('y', -margin)
    .attr('width', (_label, index) => Math.max(textStart + places[index].textWidth, 0))
    .attr('height', row);
  rows
    .select('path')
    .attr('transform', `translate(${text / 2},${text / 2})`)
    .attr('d', (_label, index) =>
      markerPath({ type: look.shapeOf(index), rx: text / 2, ry: text / 2 }),
    )
    .attr('fill', (_label, index) => look.fillOf(index));
  rows
    .select('text')
    .attr('x', textStart)
    .attr('y', look.baseline)
    .each((label: LegendLabel, index, _group, node) => {
      // Not each label has been measured by now; without a width the text takes the slower way
      // that cuts it.
      look.write(node, look.textOf(label), places[index].textWidth, label.size?.width);
    });

  drawHeaders(content, headers, look);
  // An empty list removes dots left by an earlier drawing.
  content
    .selectAll(':scope > .v-itemsEllipsis')
    .join('text', dots ? [dots] : [], { class: 'v-itemsEllipsis' })
    .attr('x', ({ x }) => x)
    .attr('y', ({ y }) => y + look.baseline)
    .text('...');
}

function drawHeaders(
  content: NodeSelection,
  headers: Arrangement['headers'],
  look: ItemLook,
): void {
  content
    .selectAll(':scope > .v-group')
    .join('g', headers, { class: 'v-group' })
    .attr('transform', ({ x, y }) => `translate(${x},${y})`)
    .selectAll('text')
    .join('text', ({ subgroup }): string[] => subgroup)
    .attr('x', (_member, level) => level * INDENT)
    .attr('y', (_member, level) => level * look.lengths.row + look.baseline)
    .each((member: string, level, group, node) => {
      // Each level is indented, so its text has that much less room.
      look.write(node, member, headers[group].width - level * INDENT);
    });
}

export default drawItems;
