import type {
  AnalysisAxisData,
  FeedValueCell,
  LabelColumn,
  SelectionContext,
} from '../../data/types.ts';
import groupMembers, { type GroupedMembers } from '../../data/utils/groupMembers.ts';

export interface MultiplierConfiguration {
  /** The last so many dimensions make the columns; 1 when it is absent. */
  numberOfDimensionsInColumn?: number | null;
}

/** The labels along one side of the grid: in each dimension one for every grid row or column. */
export interface HeaderData {
  values: (Pick<LabelColumn, 'col' | 'type'> & { rows: Pick<FeedValueCell, 'val' | 'info'>[] })[];
}

/** By grid row and column; null where the data has no such combination. */
export type ContextGrid = (SelectionContext | null)[][];

/**
 * Lays out the members of a multiplier as a grid of small charts. Members that follow each other with the
 * same row labels share a grid row; each combination of column labels has one grid column, beside those
 * with the same outer labels. The names of the measures, as first or last dimension, repeat the others.
 */
class DimensionalInfoHandler {
  private readonly _rowPart: readonly LabelColumn[];
  private readonly _columnPart: readonly LabelColumn[];
  private _rowData: HeaderData = { values: [] };
  private _columnData: HeaderData = { values: [] };
  private _contexts: ContextGrid = [];

  constructor(configuration?: MultiplierConfiguration | null, axis?: AnalysisAxisData | null) {
    const { numberOfDimensionsInColumn = 1 } = configuration ?? {};
    const dimensions = axis?.values ?? [];
    const rowCount = Math.max(
      dimensions.length - Math.max(Number(numberOfDimensionsInColumn) || 0, 0),
      0,
    );

    this._rowPart = dimensions.slice(0, rowCount);
    this._columnPart = dimensions.slice(rowCount);
  }

  process(): void {
    const [rowDimensions, columnDimensions] = [this._rowPart, this._columnPart].map((part) =>
      part.filter(({ type }) => type !== 'MND'),
    );
    const contexts = this._memberContexts();
    const labelsIn = (part: readonly LabelColumn[]) =>
      contexts.map((_, member) => part.map(({ rows }) => rows[member].val ?? null));
    const gridRows = joinRuns(labelsIn(rowDimensions));
    const gridColumns = groupMembers(labelsIn(columnDimensions));

    this._rowData = headerOf(rowDimensions, gridRows);
    this._columnData = headerOf(columnDimensions, gridColumns);
    this._contexts = gridRows.firstRows.map(() => gridColumns.firstRows.map(() => null));
    for (const [member, context] of contexts.entries()) {
      this._contexts[gridRows.positions[member]][gridColumns.positions[member]] = context;
    }
    this._addMeasureNames();
  }

  getRowDimensionData(): HeaderData {
    return this._rowData;
  }

  getColumnDimensionData(): HeaderData {
    return this._columnData;
  }

  /** A context names the member of its small chart, the measure, or both. */
  getContexts(): ContextGrid {
    return this._contexts;
  }

  /** Measure names alone stand for one member without labels. */
  private _memberContexts(): SelectionContext[] {
    const dimensions = [...this._rowPart, ...this._columnPart];
    const innermost = dimensions.findLast(({ type }) => type !== 'MND');

    return (
      innermost?.rows.map(({ ctx }) => ctx) ?? dimensions.slice(0, 1).map(() => ({ path: {} }))
    );
  }

  /** Widens the side in which they stand: each grid row or column comes once for every measure. */
  private _addMeasureNames(): void {
    const dimensions = [...this._rowPart, ...this._columnPart];
    const names = dimensions.find(({ type }) => type === 'MND');
    if (!names) {
      return;
    }
    const isOuter = names === dimensions[0];
    const repeat = <Item, Result>(
      items: Item[],
      join: (item: Item, name: FeedValueCell) => Result,
    ) =>
      isOuter
        ? names.rows.flatMap((name) => items.map((item) => join(item, name)))
        : items.flatMap((item) => names.rows.map((name) => join(item, name)));

    const isInRows = this._rowPart.includes(names);
    const header = isInRows ? this._rowData : this._columnData;
    const grid = this._contexts;
    const count = isInRows ? grid.length : (grid[0]?.length ?? 0);
    const labels = {
      col: names.col,
      type: names.type,
      rows: repeat(Array(count).fill(null), (_, { val, info }) => ({ val, info })),
    };

    header.values = header.values.map((column) => ({
      ...column,
      rows: repeat(column.rows, (label) => ({ ...label })),
    }));
    header.values.splice(isOuter ? 0 : header.values.length, 0, labels);
    this._contexts = isInRows
      ? repeat(grid, (row, name) => row.map((context) => ofMeasure(context, name)))
      : grid.map((row) => repeat(row, ofMeasure));
  }
}

/** As `groupMembers`, but only neighbours are the same member. */
function joinRuns(rows: readonly (readonly unknown[])[]): GroupedMembers {
  const firstRows: number[] = [];
  const positions = rows.map((labels, row) => {
    if (row === 0 || labels.some((label, level) => label !== rows[row - 1][level])) {
      firstRows.push(row);
    }
    return firstRows.length - 1;
  });
  return { firstRows, positions };
}

function headerOf(dimensions: readonly LabelColumn[], { firstRows }: GroupedMembers): HeaderData {
  return {
    values: dimensions.map(({ col, rows }) => ({
      col,
      rows: firstRows.map((row) => ({ val: rows[row].val, info: rows[row].info })),
    })),
  };
}

function ofMeasure(context: SelectionContext | null, { ctx }: FeedValueCell) {
  return context && { ...context, path: { ...context.path, ...ctx.path } };
}

function createDimensionalInfoHandler(
  ...given: ConstructorParameters<typeof DimensionalInfoHandler>
): DimensionalInfoHandler {
  return new DimensionalInfoHandler(...given);
}

export default createDimensionalInfoHandler;
