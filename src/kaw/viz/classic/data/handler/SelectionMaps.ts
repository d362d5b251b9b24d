import datasetAxisOf from '../datasetAxisOf.ts';
import type MultiAxesDataAdapter from '../MultiAxesDataAdapter.ts';
import type { AnalysisAxisData } from '../types.ts';

/** By dimension name the member, and under these names what is said of a measure. */
export interface ItemRecord {
  Measure?: unknown;
  /** Counted from 1. */
  measureValuesGroup?: number;
  /** A value, a list of values, or a range with `min` and `max`. */
  __value__?: unknown;
  [dimension: string]: unknown;
}

/** What the parts of a path stand for in one adapter. A position that does not occur is a hole. */
export interface SelectionMaps {
  /** By `mg`. */
  groups: ItemRecord[];
  /** By `mg`, then `mi`. */
  measures: ItemRecord[][];
  /** By `dii_a1`, and by `dii_a2`. */
  axes: [ItemRecord[], ItemRecord[]];
}

function buildSelectionMaps(adapter: MultiAxesDataAdapter): SelectionMaps {
  const groups: ItemRecord[] = [];
  const measures: ItemRecord[][] = [];

  for (const { index, values } of adapter.getMeasureValuesGroupDataByIdx()) {
    groups[index] = { measureValuesGroup: index + 1 };
    measures[index] = values.map(({ col }) => ({ Measure: col }));
  }
  const [first, second] = [0, 1].map((position) =>
    adapter.getAnalysisAxisDataByIdx().find((axis) => datasetAxisOf(axis) === position),
  );
  return { groups, measures, axes: [membersOf(first), membersOf(second)] };
}

/** Binning reorders the rows of an axis, so a member is filed under the position that its cells name. */
function membersOf(axis: AnalysisAxisData | undefined): ItemRecord[] {
  const columns = axis?.values.filter(({ type }) => type !== 'MND') ?? [];
  const members: ItemRecord[] = [];

  for (const [row, { ctx }] of columns.at(-1)?.rows.entries() ?? []) {
    members[ctx.path.dii ?? row] = Object.fromEntries(
      columns.map(({ col, rows }) => [col.val, rows[row].val]),
    );
  }
  return members;
}

export default buildSelectionMaps;
