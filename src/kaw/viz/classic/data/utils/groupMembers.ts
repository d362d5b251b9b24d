interface Group {
  parts: Map<unknown, Group>;
  /** Of the innermost groups: the rows that have this member. */
  rows: number[];
}

export interface GroupedMembers {
  /** For each member its first row. */
  firstRows: number[];
  /** For each row the position of its member. */
  positions: number[];
}

/**
 * Finds the distinct members in rows of stacked labels. Members that share their outer labels stand
 * together; otherwise they keep the order of their first rows. Without any labels there is one member.
 */
function groupMembers(rows: readonly (readonly unknown[])[]): GroupedMembers {
  const root: Group = { parts: new Map(), rows: [] };

  for (const [row, labels] of rows.entries()) {
    let group = root;
    for (const label of labels) {
      if (!group.parts.has(label)) {
        group.parts.set(label, { parts: new Map(), rows: [] });
      }
      group = group.parts.get(label)!;
    }
    group.rows.push(row);
  }

  const members = [...innermost(root)];
  const positions: number[] = Array(rows.length);
  for (const [position, member] of members.entries()) {
    for (const row of member) {
      positions[row] = position;
    }
  }
  return { firstRows: members.map(([row]) => row), positions };
}

function* innermost({ parts, rows }: Group): Generator<number[]> {
  if (rows.length > 0) {
    yield rows;
  }
  for (const part of parts.values()) {
    yield* innermost(part);
  }
}

export default groupMembers;
