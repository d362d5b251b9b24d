import type {
  Cell,
  CrosstableValue,
  FieldDefinition,
} from '../../../framework/chartmodel/datasetTypes.ts';
import type { FeedingEntry } from '../../../framework/chartmodel/feed/feeder.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';

/** Turns a cross table and its feeding into a flat table and the feeding of that. */

interface Crosstable {
  data(): CrosstableValue | null | undefined;
}

interface FlatTable {
  metadata: { fields: FieldDefinition[] };
  data: Cell[][];
}

/** From each feed to the names of what it shows. */
type FlatFeeding = Record<string, (string | undefined)[]>;

interface Part<Set> {
  index: number;
  data: (Set & { id?: string })[];
}

type AxisPart = Part<{ name: string; values: Cell[] }>;
type MeasurePart = Part<{ name: string; values: Cell[][] }>;

interface Column {
  field: FieldDefinition;
  cellAt(first: number, second: number): Cell;
}

const CTB2TBConvertUtil = {
  /** A row for each pair of members of the two axes; undefined for a table without any data. */
  crossTable2FlatTableData(dataset: Crosstable): FlatTable | undefined {
    const { axes, groups } = partsOf(dataset);
    if (axes.length + groups.length === 0) {
      return undefined;
    }
    const dimensions = axes.flatMap(axisColumns);
    const columns = [...dimensions, ...groups.flatMap(measureColumns)];
    const twins = twinsAmong(dimensions);

    const rows = Array.from(positions(axes, groups), ([first, second]) =>
      columns.map(({ cellAt }) => ObjectUtils.clone(cellAt(first, second))),
    );
    const data = rows.filter((row) => twins.every(([one, other]) => row[one] === row[other]));
    return { metadata: { fields: columns.map(({ field }) => field) }, data };
  },

  crossTable2FlatTableFeed(dataset: Crosstable, feeding: readonly FeedingEntry[]): FlatFeeding {
    const { axes, groups } = partsOf(dataset);
    const feedOf = (type: string, part: { index: number }) =>
      feeding.find(({ binding }) =>
        binding?.some((source) => source.type === type && source.index === part.index),
      );
    const fed = [
      ...axes.map((axis) => ({ feed: feedOf('analysisAxis', axis), data: axis.data })),
      ...groups.map((group) => ({ feed: feedOf('measureValuesGroup', group), data: group.data })),
    ];
    return Object.fromEntries(
      fed.flatMap(({ feed, data }) => (feed ? [[feed.feedId, data.map(({ name }) => name)]] : [])),
    );
  },

  crossTable2FlatTable(dataset: Crosstable, feeding: readonly FeedingEntry[]) {
    return {
      dataset: CTB2TBConvertUtil.crossTable2FlatTableData(dataset),
      feeding: CTB2TBConvertUtil.crossTable2FlatTableFeed(dataset, feeding),
    };
  },
};

function partsOf(dataset: Crosstable): { axes: AxisPart[]; groups: MeasurePart[] } {
  const { analysisAxis, measureValuesGroup } = dataset.data() ?? {};
  return { axes: numbered(analysisAxis), groups: numbered(measureValuesGroup) };
}

/** Parts that do not say their number stand in order. */
function numbered<Set>(parts: Part<Set>[] | undefined): Part<Set>[] {
  return (Array.isArray(parts) ? parts : []).map(({ index, data }, position) => ({
    index: index ?? position + 1,
    data,
  }));
}

function axisColumns({ index, data }: AxisPart, position: number): Column[] {
  return data.map((set, entry) => ({
    field: fieldOf(set, `id${position}${entry}`, 'Dimension'),
    cellAt: (...members) => set.values[members[index - 1]],
  }));
}

function measureColumns({ data }: MeasurePart, position: number): Column[] {
  return data.map((set, entry) => ({
    field: fieldOf(set, `id${position}${entry}`, 'Measure'),
    cellAt: (first, second) => set.values[second]?.[first],
  }));
}

function fieldOf(
  { id, name }: { id?: string; name: string },
  substitute: string,
  semanticType: string,
): FieldDefinition {
  return { id: id || name || substitute, semanticType, name: name || substitute };
}

/** The second axis varies fastest. Measures without axes have a single row, read from end to end. */
function* positions(
  axes: readonly AxisPart[],
  groups: readonly MeasurePart[],
): Generator<[first: number, second: number]> {
  const cells = axes.length > 0 ? 1 : (groups[0].data[0]?.values[0]?.length ?? 0);
  const [firstCount = cells, secondCount = 1] = [1, 2].map(
    (axis) => axes.find(({ index }) => index === axis)?.data[0]?.values.length,
  );

  for (let first = 0; first < firstCount; first++) {
    for (let second = 0; second < secondCount; second++) {
      yield [first, second];
    }
  }
}

/** A dimension can stand on both axes; there is a row only where its two labels are the same. */
function twinsAmong(dimensions: readonly Column[]): [one: number, other: number][] {
  const ids = dimensions.map(({ field }) => field.id);
  return ids.flatMap((id, position): [number, number][] =>
    ids.indexOf(id) < position ? [[ids.indexOf(id), position]] : [],
  );
}

export default CTB2TBConvertUtil;
