import type { LabelColumn, SelectionContext } from '../../data/types.ts';
import type { OrdinalScale } from '../../svg/ordinalScale.ts';
import categoryRows, { type Rows } from './categoryRows.ts';
import type { AxisItem, AxisLevel, AxisLevels } from './contract.ts';

/** The bands of the categories; they may differ in width. */
export type CategoryScale = OrdinalScale & { noEqual?: boolean };

/** A label, and how many of the innermost ones it covers. */
interface Label {
  item: AxisItem;
  span: number;
}

/**
 * The labels of a category axis: a level for each dimension, outermost first, in which members that
 * repeat have one label together. The columns stay as they are.
 */
function categoryLevels(columns: readonly LabelColumn[], scale: CategoryScale): AxisLevels {
  const bandCount = scale.domain().length;
  const isEmpty = columns[0]?.rows.length === 0;
  const rows = isEmpty ? [] : categoryRows(columns, bandCount);
  const labels = isEmpty ? [[nameOf(columns[0])]] : rows.map(labelsOf(rows));

  if (scale.range()[0] > scale.range().at(-1)!) {
    for (const level of labels) {
      level.reverse();
    }
  }
  const leafCount = labels.at(-1)?.length ?? 0;
  const ends = leafEnds(scale, bandCount, leafCount);
  const levels: AxisLevels = labels.map((level) => place(level, ends, labels.length > 1));

  return Object.assign(levels, { noEqual: scale.noEqual });
}

// Labels

function labelsOf(columns: readonly Rows[]): (rows: Rows, depth: number) => Label[] {
  /** After which rows a label of the level above ends. */
  let parentEnds = new Set<number>();

  return (rows, depth) => {
    const isInnermost = depth === columns.length - 1;
    const labels: Label[] = [];
    const ends = new Set<number>();
    let contexts: SelectionContext[] = [];
    let span = 0;

    rows.forEach((row, index) => {
      const next = rows[index + 1];
      contexts.push(row.ctx, ...((row.contexts as SelectionContext[] | undefined) ?? []));
      span += 1;
      if (isInnermost || !next || next.val !== row.val || parentEnds.has(index)) {
        labels.push({ item: { ...row, labelContexts: contexts }, span });
        ends.add(index);
        contexts = [];
        span = 0;
      }
    });
    parentEnds = ends;
    return labels;
  };
}

/** A dimension without members shows its name. */
function nameOf({ col }: LabelColumn): Label {
  return { item: { val: col.val, ctx: { path: {} }, labelContexts: [] }, span: 1 };
}

// Places

/** Where each of the innermost labels ends. One can stand for several bands. */
function leafEnds(scale: CategoryScale, bandCount: number, leafCount: number): number[] {
  const points = scale.range();
  const bandsPerLeaf = leafCount > 0 ? Math.floor(bandCount / leafCount) || 1 : 1;
  let end = 0;

  return Array.from({ length: leafCount }, (_, leaf) => {
    end += scale.noEqual
      ? Math.abs((points[leaf + 1] ?? scale.rangeExtent()[1]) - points[leaf])
      : scale.rangeBand() * bandsPerLeaf;
    return end;
  });
}

function place(labels: readonly Label[], ends: readonly number[], hasLevels: boolean): AxisLevel {
  const level: Required<AxisLevel> = { domain: [], range: [], itemIndexRange: [] };
  let leaf = 0;

  for (const { item, span } of labels) {
    const last = leaf + span - 1;
    level.domain.push(item);
    level.range.push([ends[leaf - 1] ?? 0, ends[last]]);
    level.itemIndexRange.push([leaf, last]);
    leaf = last + 1;
  }
  const { itemIndexRange, ...plain } = level;
  return hasLevels ? level : plain;
}

export default categoryLevels;
