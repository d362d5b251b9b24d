/** The rules for domains of members, as colour and shape scales have them. */
import type { DataModel } from '../../framework/chartmodel/DataModel.ts';
import type { DimensionValue, FieldMetadata, Tuple } from '../../framework/chartmodel/types.ts';
import ArrayUtils from '../../framework/common/util/ArrayUtils.ts';
import markedSeries from '../../framework/scale/markedSeries.ts';

export interface UniqueTuple extends Tuple {
  /** The rows of the feed that it stands for, ascending. */
  oriIndex: number[];
}

const measureNameIds = ['measureNames', 'measureNamesDimension'];

const MemberDomains = {
  /**
   * The distinct combinations of the first `depth` shown fields, in the order of their appearance.
   * With the flag, rows of the colour or shape feed that have no mark are left out.
   */
  generateUniqueDomain(
    values: readonly DimensionValue[][],
    depth: number,
    metaData: readonly FieldMetadata[],
    rowArray: readonly Tuple[],
    model: DataModel,
    ignoresNoValue: boolean,
    kind: string,
  ): UniqueTuple[] {
    const shown = values.filter((_, field) => !metaData[field]?.hidden);
    const levels = shown.slice(0, depth);
    const tuples = new Map<string, UniqueTuple>();
    const marked = ignoresNoValue ? markedTuples(model, kind) : undefined;

    for (let row = 0; row < (shown[0]?.length ?? 0); row++) {
      if (marked && !marked.has(rowArray[row])) {
        continue;
      }
      const members = levels.map((level) => level[row]);
      const key = ArrayUtils.valuesToString(members);
      const tuple = tuples.get(key) ?? Object.assign(members, { oriIndex: [] as number[] });
      tuple.oriIndex.push(row);
      tuples.set(key, tuple);
    }
    return [...tuples.values()];
  },

  /** The same for rows with the same members in any order. An object counts by its value or text. */
  keyOf(row: Tuple): string {
    const members = row.map((member) =>
      typeof member === 'object' && member !== null ? (member.v ?? member.d) : member,
    );
    return members.map(ArrayUtils.valuesToString).sort().join();
  },

  domainArrayCompare(a: Tuple | null | undefined, b: Tuple | null | undefined): boolean {
    return a && b ? MemberDomains.keyOf(a) === MemberDomains.keyOf(b) : a === b;
  },

  findScaleResult<Result extends { dataContext: Tuple }>(
    runtimeScale: { results: readonly Result[] } | null | undefined,
    row: Tuple,
    isSame?: (a: Tuple, b: Tuple) => boolean,
  ): Result | null {
    const compare = isSame ?? MemberDomains.domainArrayCompare;
    return runtimeScale?.results.find(({ dataContext }) => compare(dataContext, row)) ?? null;
  },

  /** The rows cut to these columns, up to the first that a row lacks; rows left empty are dropped. */
  shrinkedDomainFromColumns(
    domain?: readonly Tuple[] | null,
    columns?: readonly number[] | null,
  ): Tuple[] {
    const cut = (row: Tuple) => {
      const lacking = (columns ?? []).findIndex((column) => column >= row.length);
      return (columns ?? [])
        .slice(0, lacking < 0 ? undefined : lacking)
        .map((column) => row[column]);
    };
    return (domain ?? []).map(cut).filter((row) => row.length > 0);
  },

  /** The rows without a measure name that all of them share, unless that is their only field. */
  shrinkedDomain(domain: Tuple[], metaData?: readonly FieldMetadata[] | null): Tuple[] {
    if (!metaData || metaData.length <= 1) {
      return domain;
    }
    const tellsApart = ({ id, values = [] }: FieldMetadata) =>
      !measureNameIds.includes(id) || values.some((measure) => measure.id !== values[0].id);
    const columns = [...metaData.keys()].filter((column) => tellsApart(metaData[column]));
    return MemberDomains.shrinkedDomainFromColumns(domain, columns);
  },
};

/** The tuples of a feed that have a mark in any frame. */
function markedTuples(model: DataModel, feed: string): Set<Tuple | undefined> {
  const all = model.allSeries?.().flat() ?? model.getInitSeries();
  return new Set(markedSeries(all).map((tuples) => tuples[feed]));
}

export default MemberDomains;
