import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import type { LabelColumn } from '../../data/types.ts';
import type { AxisItem } from './contract.ts';

export type Rows = AxisItem[];

/**
 * The labels of each dimension, by category. The names of the measures have a list of their own beside
 * the members of the dimensions. Where the plot has a band for each of both together, every column gets
 * a row for each band.
 */
function categoryRows(columns: readonly LabelColumn[], bandCount: number): Rows[] {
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

export default categoryRows;
