import type { DimensionValue, Tuple } from '../../framework/chartmodel/types.ts';
import DataUtils from '../../framework/common/util/DataUtils.ts';
import type { TupleColumn } from './handleDimension.ts';
import Members from './Members.ts';

type Comparison = (a: Tuple, b: Tuple) => number;

/** The orders in which the tuples of a feed can stand. All of them are stable. */
const TupleOrder = {
  /** Field by field as declared, or as first met in the rows. Members outside a domain are dropped. */
  byDomain(tuples: Tuple[], columns: readonly TupleColumn[]): Tuple[] {
    // a lone column without a domain is in that order already
    if (columns.length === 1 && !columns[0].field?.domain) {
      return tuples;
    }
    const domains = columns.map(({ field, cells }) => new Members(field?.domain ?? cells));

    return tuples
      .map((tuple) => ({
        tuple,
        ranks: domains.map((domain, index) => domain.numberOf(tuple[index])),
      }))
      .filter(({ ranks }) => !ranks.includes(-1))
      .sort((a, b) => compareRanks(a.ranks, b.ranks))
      .map(({ tuple }) => tuple);
  },

  /** Every member is followed by all its combinations, in the order in which they came in its group. */
  byGroup(tuples: Tuple[], depth = 0): Tuple[] {
    if (tuples.length < 2 || depth >= tuples[0].length - 1) {
      return tuples;
    }
    const members = new Members();
    const groups: Tuple[][] = [];

    for (const tuple of tuples) {
      (groups[members.add(tuple[depth])] ??= []).push(tuple);
    }
    return groups.flatMap((group) => TupleOrder.byGroup(group, depth + 1));
  },

  /** By the sorters of the fields, if any has one; the measures keep their order among themselves. */
  bySorters(tuples: Tuple[], columns: readonly TupleColumn[]): Tuple[] {
    if (!columns.some(({ field }) => field?.sorter)) {
      return tuples;
    }
    const comparisons = columns.flatMap(comparisonOf);
    return tuples.sort((a, b) => comparisons.reduce((order, compare) => order || compare(a, b), 0));
  },

  /** Tuples without a time are dropped, as the axis has no place for them. */
  byTime(tuples: Tuple[]): Tuple[] {
    return tuples
      .filter(([time]) => time !== null)
      .sort((a, b) => TupleOrder.timeOf(a) - TupleOrder.timeOf(b));
  },

  timeOf([time]: Tuple): number {
    return Number(DataUtils.getDimensionParsedValue(time));
  },
};

function compareRanks(a: readonly number[], b: readonly number[]): number {
  for (let index = 0; index < a.length; index++) {
    if (a[index] !== b[index]) {
      return a[index] - b[index];
    }
  }
  return 0;
}

function comparisonOf({ field }: TupleColumn, index: number): Comparison[] {
  if (!field) {
    return [(a, b) => a.mndIndex! - b.mndIndex!];
  }
  if (!field.sorter) {
    return [];
  }
  const { bDescending, fnComparator } = field.sorter;
  const compare = typeof fnComparator === 'function' ? fnComparator : compareMembers;
  const sign = bDescending === true ? -1 : 1;
  return [(a, b) => sign * compare(a[index], b[index])];
}

/** Missing members come last. */
function compareMembers(first: DimensionValue, second: DimensionValue): number {
  const a = DataUtils.getDimensionValue(first) ?? null;
  const b = DataUtils.getDimensionValue(second) ?? null;

  if (a === null || b === null) {
    return Number(a === null) - Number(b === null);
  }
  if (typeof a === 'string' && typeof b === 'string') {
    return a.localeCompare(b);
  }
  return Number(a > b) - Number(a < b);
}

export default TupleOrder;
