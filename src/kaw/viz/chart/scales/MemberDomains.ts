/** The rules for domains of members, as colour and shape scales have them. */
import type { DataModel } from '../../framework/chartmodel/DataModel.ts';
import type {
  DimensionValue,
  FieldMetadata,
  Series,
  Tuple,
} from '../../framework/chartmodel/types.ts';
import ArrayUtils from '../../framework/common/util/ArrayUtils.ts';
import MarkValues from '../../framework/scale/MarkValues.ts';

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
    _rowArray: readonly Tuple[] | null,
    model: DataModel,
    ignoresNoValue: boolean,
    kind: string,
  ): UniqueTuple[] {
    const shown = values.filter((_, field) => !metaData[field]?.hidden);
    const levels = shown.slice(0, depth);
    const tuples = new Map<string, UniqueTuple>();

    for (let row = 0; row < (shown[0]?.length ?? 0); row++) {
      if (ignoresNoValue && !hasMark(model, kind, row)) {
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

function hasMark(model: DataModel, kind: string, row: number): boolean {
  const colorCount = model.color?.()?.rowArray?.length ?? 0;

  if (model.chartType?.()?.includes('timeseries')) {
    const series = model.getInitSeries() as Series[];
    const shapeCount = model.shape?.()?.rowArray?.length ?? 1;
    const blockSize = series.length / (colorCount || 1);
    const belongs = (index: number) =>
      kind === 'color' ? Math.floor(index / blockSize) === row : index % shapeCount === row;
    return series.some((one, index) => belongs(index) && MarkValues.inSeries(one));
  }

  const hasPair = (...path: number[]) =>
    MarkValues.at(model.valueAxis?.(), model.valueAxis2?.(), path);
  return kind === 'color' || colorCount === 0
    ? hasPair(row)
    : Array.from({ length: colorCount }).some((_, color) => hasPair(color, row));
}

export default MemberDomains;
