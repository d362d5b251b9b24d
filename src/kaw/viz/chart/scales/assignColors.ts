import type { Tuple } from '../../framework/chartmodel/types.ts';
import MemberDomains from './MemberDomains.ts';

export interface ColorResult {
  dataContext: Tuple;
  /** The index is a place in the palette, which starts over at its end. */
  scaleResult: { index: number; value: string };
}

interface Assignment {
  /** One for each row. */
  colors: string[];
  /** The rows that had a place already, and the others. */
  kept: ColorResult[];
  added: ColorResult[];
}

/**
 * Gives each row a place in the palette. A row that was coloured earlier keeps its place. The others
 * take the places that nobody has used, then those of rows that are not here, then further ones.
 */
function assignColors(
  rows: readonly Tuple[],
  palette: readonly string[],
  earlier: readonly ColorResult[],
): Assignment {
  const slotOf = ({ scaleResult }: ColorResult) => scaleResult.index % palette.length;
  const byRow = new Map(
    earlier.toReversed().map((result) => [MemberDomains.keyOf(result.dataContext), result]),
  );
  const matches = rows.map((row) => byRow.size > 0 && byRow.get(MemberDomains.keyOf(row)));

  const taken = new Set(matches.map((match) => match && slotOf(match)));
  const used = new Set(earlier.map(slotOf));
  const open = [...palette.keys()].filter((slot) => !taken.has(slot));
  const free = [
    ...open.filter((slot) => !used.has(slot)),
    ...open.filter((slot) => used.has(slot)),
  ];

  const assignment: Assignment = { colors: [], kept: [], added: [] };
  let further = palette.length;
  rows.forEach((row, position) => {
    const match = matches[position];
    const index = match ? match.scaleResult.index : (free.shift() ?? further++);
    const scaleResult = { index, value: palette[index % palette.length] };
    assignment.colors.push(scaleResult.value);
    if (match) {
      assignment.kept.push({ ...match, scaleResult });
    } else {
      assignment.added.push({ dataContext: [...row], scaleResult });
    }
  });
  return assignment;
}

export default assignColors;
