import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import type { LabelColumn, SelectionContext } from '../../data/types.ts';
import type { OrdinalScale } from '../../svg/ordinalScale.ts';
import type { AxisItem, AxisLevel, AxisLevels } from './contract.ts';

/** The bands of the categories; they may differ in width. */
export type CategoryScale = OrdinalScale & { noEqual?: boolean };

/** A label, and how many of the innermost ones it covers. */
interface Label {
  item: AxisItem;
  span: number;
}

type Rows = AxisItem[];

/**
 * The labels of a category axis: a level for each dimension, outermost first, in which members that
 * repeat have one label together. The columns stay as they are.
 */
function categoryLevels(columns: readonly LabelColumn[], scale: CategoryScale): AxisLevels {
  const bandCount = scale.domain().length;
  const isEmpty = columns[0]?.rows.length === 0;
  const rows = isEmpty ? [] : fillUp(columns, bandCount);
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

// Members

/**
 * The names of the measures have a list of their own beside the members of the dimensions. Where the
 * plot has a band for each of both together, every column gets a row for each band.
 */
function fillUp(columns: readonly LabelColumn[], bandCount: number): Rows[] {
  const all = columns.map(({ rows }) => rows as Rows);
  const place = [0, all.length - 1].find((end) => isApart(all, end, bandCount));

  if (place === undefined) {
    return all;
  }
  const others = all.filter((_, index) => index !== place);
  const [names, members] = [all[place], others[0]];
  const isOuter = place === 0;
  const [outer, inner] = isOuter ? [names, members] : [members, names];
  const pairs = outer.flatMap((_, first) => inner.map((_cell, second) => [first, second]));

  return all.map((rows, index) => {
    const own = isOuter === (index === place) ? 0 : 1;
    return pairs.map((pair) => {
      const row = rows[pair[own]];
      // what stands inside also names the member around it
      const around = own === 1 ? (isOuter ? names : others.at(-1)!)[pair[0]].ctx : null;
      return around ? { ...row, ctx: ObjectUtils.extend(true, {}, row.ctx, around) } : row;
    });
  });
}

/** Whether a column at the end has members of its own, while those of the others belong together. */
function isApart(all: readonly Rows[], end: number, bandCount: number): boolean {
  const others = all.filter((_, index) => index !== end);
  const [own, length] = [all[end].length, others[0]?.length];

  return (
    others.length > 0 &&
    others.every((rows) => rows.length === length) &&
    bandCount === own * length &&
    (own !== length || bandCount !== length)
  );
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
