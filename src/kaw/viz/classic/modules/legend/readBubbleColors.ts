/*
 * Groups the rows of the first colour column and the first shape column by value, then crosses the
 * two sets of groups into items.
 */
import type { LabelColumn } from '../../data/types.ts';
import groupMembers from '../../data/utils/groupMembers.ts';
import legendLabels from './legendLabels.ts';
import type { ColorItems } from './readColors.ts';
import type { LegendLabel } from './types.ts';

const SEPARATOR = ' / ';

/** An item for each value: bubbles of several members can have the same. */
function readBubbleColors([color]: LabelColumn[], [shape]: LabelColumn[]): ColorItems {
  // An absent or empty column has to go before the cross join, as joining with an empty list would
  // leave no items.
  const columns = [color, shape].filter((column) => column?.rows.length > 0);
  const sides = columns.map(collect);

  return {
    title: columns.map(({ col }) => legendLabels.textOf(col.val)).join(SEPARATOR),
    labels: sides.length > 0 ? legendLabels.crossJoinLegendLabels(sides, SEPARATOR) : [],
    shapeCount: sides[columns.indexOf(shape)]?.length ?? 0,
  };
}

function collect({ rows }: LabelColumn): LegendLabel[] {
  const { firstRows, positions } = groupMembers(rows.map(({ val }) => [val]));
  // The index aa counts from 0 but the names from 1, so 0 gives dii_a1.
  const name = `dii_a${(rows[0]?.ctx.path.aa ?? 0) + 1}`;
  const members: number[][] = firstRows.map(() => []);

  // If the first and third of three rows share a value, their dii end up in one list, and the item
  // stands for both members.
  for (const [row, position] of positions.entries()) {
    members[position].push(rows[row].ctx.path.dii!);
  }
  return firstRows.map((row, position) => ({
    val: legendLabels.legendLabelText(rows[row]),
    ctx: { path: { [name]: members[position] } },
    info: rows[row].info,
  }));
}

export default readBubbleColors;
