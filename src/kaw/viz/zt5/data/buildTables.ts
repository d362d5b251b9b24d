/** Builds the engine's two forms of dataset from rows and the definitions of their columns. */

import Log from '../../../base/Log.ts';
import type { Context } from '../../../ui/model/Context.ts';
import { CrosstableDataset } from '../../api/data/CrosstableDataset.ts';
import { FlatTableDataset } from '../../api/data/FlatTableDataset.ts';
import type {
  Cell,
  FieldDefinition,
  FlatTableMetadata,
  InfoEntry,
  LabelSet,
  PaginationOptions,
} from '../../framework/chartmodel/datasetTypes.ts';
import toMeasureValue from '../../framework/chartmodel/toMeasureValue.ts';
import type {
  DimensionObject,
  DimensionValue,
  PlainValue,
} from '../../framework/chartmodel/types.ts';
import EngineConstants from '../../framework/common/util/Constants.ts';
import groupBy from '../../framework/common/util/groupBy.ts';
import Constants from '../controls/common/utils/Constants.ts';
import type { ColumnDefinition } from './ColumnDefinition.ts';
import type { DimensionDefinition } from './DimensionDefinition.ts';
import type { MeasureDefinition } from './MeasureDefinition.ts';
import rowReader from './rowReader.ts';

export interface TableSource {
  dataContexts: Context[];
  dimensions: DimensionDefinition[];
  measures: MeasureDefinition[];
  /** Of a flat table: the fields that only travel with the data points, and its page. */
  contexts?: FlatTableMetadata['context'];
  pagingOption?: PaginationOptions;
  /** Of a cross table. */
  additionalInfo?: InfoEntry[];
  /** More rows, whose members have a place on the axes as well. */
  allRows?: Context[];
  /** Where its columns stand, unless each says so itself. */
  layout?: CrossLayout;
  /**
   * Whether rows with equal members become one, with the sums of their measures. Then what has the same
   * member of the first dimension stands together, too, and so on within.
   */
  addsUp?: boolean;
}

/** The columns of each axis and of each group of measures, in their order. */
export interface CrossLayout {
  axes: ReadonlyMap<number | null, readonly DimensionDefinition[]>;
  groups: ReadonlyMap<number, readonly MeasureDefinition[]>;
}

export interface BuiltTable {
  dataset: FlatTableDataset | CrosstableDataset;
  /** By a point's `dii_a2` and `dii_a1`; a flat table has one list, by row number. */
  rows: Context[][];
}

const buildTables = {
  flat(source: TableSource): BuiltTable {
    const { dimensions, measures, contexts, pagingOption } = source;
    const { rows, measureReader } = rowsOf(source);
    const fields = [
      ...dimensions.map(dimensionField),
      ...measures.map((measure) => measureField(measure, source.dataContexts)),
    ];
    const readers = [...dimensions.map(memberReader), ...measures.map(measureReader)];
    const metadata = {
      fields,
      // by its number a data point leads back to its row
      context: [...[contexts ?? []].flat(), EngineConstants.BINDING.CONTEXT_ID_NAME],
      ...(pagingOption && { options: { pagination: pagingOption } }),
    };
    const data = rows.map((row) => readers.map((read) => read(row)));
    warnOfTexts(measures, data);

    return {
      dataset: new FlatTableDataset({ metadata, data }, { skipCloneData: true }),
      rows: [rows],
    };
  },

  /**
   * Members keep the order in which they first appear. Of rows with equal members the last counts, where
   * they don't add up.
   */
  cross(source: TableSource): BuiltTable {
    const { additionalInfo, addsUp } = source;
    const { rows: shown, measureReader } = rowsOf(source);
    const layout = source.layout ?? ownLayout(source);
    const axes = onTwoAxes(layout.axes).map((columns, place) =>
      analysisAxis(place + 1, columns, source.allRows ?? shown, addsUp),
    );
    const [first, second] = axes;
    const rows = Array.from({ length: second.length }, () => Array<Context>(first.length));
    for (const row of shown) {
      rows[second.positionOf(row)][first.positionOf(row)] = row;
    }

    const toSet = (measure: MeasureDefinition) => {
      const read = measureReader(measure);
      const values = rows.map((line) =>
        Array.from(line, (row) => (row ? toNumber(read(row)) : null)),
      );
      return { name: idOf(measure), values };
    };
    const groups = [...layout.groups].sort(([a], [b]) => a - b);
    const dataset = new CrosstableDataset();

    dataset.data({
      analysisAxis: axes.flatMap(({ index, data }) => (data.length > 0 ? { index, data } : [])),
      measureValuesGroup: groups.map(([index, measures]) => ({ index, data: measures.map(toSet) })),
    });
    dataset.info(additionalInfo ?? []);
    return { dataset, rows };
  },
};

export default buildTables;

function ownLayout({ dimensions, measures }: TableSource): CrossLayout {
  return {
    axes: groupBy(dimensions, (dimension) => dimension.getAxis()),
    groups: groupBy(measures, (measure) => measure.getGroup()),
  };
}

/** Some charts have feeds for a third axis: its columns take the one that is free, or share the second. */
function onTwoAxes(axes: CrossLayout['axes']): (readonly DimensionDefinition[])[] {
  const [first, second] = [1, 2].map((index) => axes.get(index) ?? []);
  const further = [...axes].flatMap(([index, columns]) => ((index ?? 0) > 2 ? columns : []));
  return first.length > 0 ? [first, [...second, ...further]] : [further, second];
}

function idOf(column: ColumnDefinition): string {
  return column.getIdentity() || column.getName() || '';
}

function isTime(dimension: DimensionDefinition): boolean {
  return dimension.getDataType()?.toLowerCase() === 'date';
}

function dimensionField(dimension: DimensionDefinition): FieldDefinition {
  const dataType = dimension.getDataType();
  return {
    id: idOf(dimension),
    name: dimension.getName() ?? undefined,
    semanticType: 'Dimension',
    ...(dataType && { dataType: isTime(dimension) ? 'Date' : dataType }),
  };
}

function measureField(measure: MeasureDefinition, rows: Context[]): FieldDefinition {
  const [min, max] = measure.getRange();
  return {
    id: idOf(measure),
    name: measure.getName() ?? undefined,
    semanticType: 'Measure',
    formatString: measure.getFormat() ?? undefined,
    unit: unitOf(measure, rows) || undefined,
    min,
    max,
  };
}

/** Values of different units can't share an axis. */
function unitOf(measure: MeasureDefinition, rows: Context[]): string | undefined {
  const path = measure._getUnitBinding();
  const units = new Set(path ? rows.map((row) => row.getProperty(path)).filter(Boolean) : []);

  if (units.size > 1) {
    throw Constants.ERROR_MESSAGE.MULTIPLEUNITS;
  }
  return [...units][0] ?? measure.getUnit();
}

/** The chart has gaps for formatted numbers, such as "1,200.50 EUR", and doesn't show why. */
function warnOfTexts(measures: MeasureDefinition[], data: Cell[][]): void {
  const isText = (cell: Cell) =>
    typeof cell === 'string' && cell.trim() !== '' && toMeasureValue(cell) === null;

  for (const [index, measure] of measures.entries()) {
    const text = data.map((cells) => cells.at(index - measures.length)!).find(isText);
    if (text) {
      Log.warning(
        `The chart leaves out values of "${idOf(measure)}" that are no numbers, such as "${text}"`,
        undefined,
        'kaw.viz.zt5.data.FlattenedDataset',
      );
    }
  }
}

interface Rows {
  rows: Context[];
  measureReader(measure: MeasureDefinition): (row: Context) => Cell;
}

/** Of rows that add up the first stands for all. */
function rowsOf({ dataContexts, dimensions, addsUp }: TableSource): Rows {
  if (!addsUp) {
    return { rows: dataContexts, measureReader: cellReader };
  }
  const groups = groupByMembers(dataContexts, dimensions.map(memberReader));
  const rowsBehind = new Map(groups.map((group) => [group[0], group]));
  return {
    rows: [...rowsBehind.keys()],
    measureReader(measure) {
      const read = cellReader(measure);
      return (row) => addUp(rowsBehind.get(row)!.map(read));
    },
  };
}

/** Rows whose members are all equal, beside those that share the first of them. */
function groupByMembers(rows: readonly Context[], readers: readonly MemberReader[]): Context[][] {
  const [read, ...others] = readers;
  return read
    ? [...groupBy(rows, (row) => keyOf([read(row)])).values()].flatMap((group) =>
        groupByMembers(group, others),
      )
    : [[...rows]];
}

/** What is no number can't be added. It stands for the sum, as a gap: that of the others would pass for it. */
function addUp(cells: Cell[]): Cell {
  const given = cells.filter((cell) => cell !== null && cell !== '');
  if (given.length < 2) {
    return given[0] ?? null;
  }
  const sum = given.reduce<number>((total, cell) => total + Number(cell), 0);
  if (Number.isNaN(sum)) {
    return given.find((cell) => Number.isNaN(Number(cell)))!;
  }
  // 0.1 and 0.2 make 0.3
  return Number.isInteger(sum) ? sum : Number(sum.toPrecision(15));
}

/** Services write decimals as texts, which charts of cross tables take for no value. */
function toNumber(cell: Cell): Cell {
  const value = toMeasureValue(cell);
  return value === null ? cell : Number(value);
}

/**
 * What a type makes of a number has the separators of the language, and is none any more. A page that
 * divides by zero has no value to show: an infinite one would leave the others without a scale.
 */
function cellReader(measure: MeasureDefinition): (row: Context) => Cell {
  const read = rowReader(measure, 'value', 'any');
  return (row) => {
    const cell = toPlain(read(row));
    return typeof cell === 'number' && !Number.isFinite(cell) ? null : cell;
  };
}

type MemberReader = (row: Context) => DimensionValue;

/** A time axis can't read what a type makes of a day, as "22.12.2026" in German. Other charts show just that. */
function memberReader(dimension: DimensionDefinition): MemberReader {
  const readShown = dimension._getAdapter();
  const readValue = isTime(dimension) ? rowReader(dimension, 'value', 'time') : readShown;
  const readText = rowReader(dimension, 'displayValue');

  return (row) => {
    const [v, shown] = [toPlain(readValue(row)), toPlain(readShown(row))];
    const text = toPlain(readText(row)) ?? (shown === v ? null : shown);
    return text === null ? v : { v, d: String(text) };
  };
}

/** The engine takes a date as its milliseconds. */
function toPlain(value: unknown): PlainValue {
  if (value instanceof Date) {
    return value.getTime();
  }
  if (typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean') {
    return value;
  }
  return value === null || value === undefined ? null : String(value);
}

/** The labels of an axis, and the position of a row on it. An axis without dimensions has one position. */
function analysisAxis(
  index: number,
  dimensions: readonly DimensionDefinition[],
  rows: Context[],
  isNested?: boolean,
) {
  const readers = dimensions.map(memberReader);
  const columns = dimensions.map((one) => ({ name: idOf(one), members: [] as DimensionValue[] }));
  const known = new Map<string, number>();
  const membersOf = (row: Context) => readers.map((read) => read(row));

  for (const row of isNested ? groupByMembers(rows, readers).flat() : rows) {
    const members = membersOf(row);
    const key = keyOf(members);
    if (!known.has(key)) {
      known.set(key, known.size);
      members.forEach((member, column) => void columns[column].members.push(member));
    }
  }
  const positionOf = (row: Context) => known.get(keyOf(membersOf(row)))!;
  const data = columns.map(({ name, members }) => labelSet(name, members));
  return { index, data, positionOf, length: dimensions.length > 0 ? known.size : 1 };
}

/** A cross table has names alone for members. What they are shown as stands beside them. */
function labelSet(name: string, members: readonly DimensionValue[]): LabelSet {
  const infos = members.map((member) =>
    isTexted(member) ? { customlabel: { type: 'string', val: member.d } } : undefined,
  );
  const values = members.map((member) => {
    const value = isTexted(member) ? (member.v ?? null) : member;
    return typeof value === 'boolean' ? String(value) : value;
  });
  return { name, values, ...(infos.some(Boolean) && { infos }) };
}

function isTexted(member: DimensionValue): member is DimensionObject {
  return typeof member === 'object' && member !== null;
}

function keyOf(members: readonly DimensionValue[]): string {
  return JSON.stringify(members.map((one) => (isTexted(one) ? one.v : one)));
}
