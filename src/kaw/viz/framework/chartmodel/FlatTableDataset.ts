import isPlainObject from '../../../base/util/isPlainObject.ts';
import Constants from '../common/util/Constants.ts';
import FunctionUtils from '../common/util/FunctionUtils.ts';
import ObjectUtils from '../common/util/ObjectUtils.ts';
import refuse from '../common/util/refuse.ts';
import setMember from '../common/util/setMember.ts';
import type {
  Cell,
  ContextEntry,
  DatasetJSON,
  FieldDefinition,
  FlatTableMetadata,
  FlatTableValue,
  InfoEntry,
} from './datasetTypes.ts';
import FlatTableInfoHandler, { type InfoSet } from './info/FlatTableInfoHandler.ts';
import toMeasureValue from './toMeasureValue.ts';

export interface FlatTableOptions {
  /** The dataset holds the caller's own value, rewrites its measure cells, and hands it out as it is. */
  skipCloneData?: boolean;
}

export type RowRecord = Record<string, Cell>;
type CellPosition = { row: number; col: number };

const JSON_ID = 'kaw.viz.data.FlatTableDataset';
const ROW_NUMBER = Constants.BINDING.CONTEXT_ID_NAME;

/** A chart's data as field definitions and rows of cells. */
export class FlatTableDataset {
  _dataset: FlatTableValue | undefined = undefined;
  _data: Cell[][] = [];
  private _table: RowRecord[] | undefined = undefined;
  private _infos: InfoSet = new Map();
  private readonly _copies: boolean;

  /** Undefined for anything but the JSON form of a flat table. */
  static fromJSON<Dataset extends FlatTableDataset>(
    this: new (
      value: FlatTableValue,
      options?: FlatTableOptions,
    ) => Dataset,
    form: unknown,
    options?: FlatTableOptions,
  ): Dataset | undefined {
    if (!isPlainObject(form) || form.id !== JSON_ID || !Object.hasOwn(form, 'data')) {
      return undefined;
    }
    return new this({ ...form.data, ...(form.info && { info: form.info }) }, options);
  }

  constructor(value?: FlatTableValue | null, options?: FlatTableOptions) {
    this._copies = options?.skipCloneData !== true;
    if (value) {
      this.data(value).info(this._dataset!.info ?? []);
    }
  }

  /** The definitions as they are held, in the order of the cells. */
  get fields(): readonly FieldDefinition[] {
    return this._metadata.fields;
  }

  /** The context fields as a list, however they were given. */
  get contextEntries(): ContextEntry[] {
    return [this.getContext() ?? []].flat();
  }

  /** Reads the value, or adopts a new one, whose measure cells become numbers or null. */
  data(): FlatTableValue;
  data(value: FlatTableValue): this;
  data(value?: FlatTableValue): FlatTableValue | this {
    if (value === undefined) {
      return this._copy({ metadata: this._metadata, data: this._dataset?.data });
    }
    if (!value?.metadata?.fields) {
      refuse('IDS_ERROR_FLATTABLE_INVALID_DATA_PARAM');
    }
    const held = (this._dataset = this._copy(value));
    if (held.metadata.context) {
      held.context = held.metadata.context;
    }
    this._data = held.data ?? [];
    this._table = undefined;

    for (const [column, field] of this.fields.entries()) {
      for (const row of field.semanticType === 'Measure' ? this._data : []) {
        row[column] = toMeasureValue(row[column]);
      }
    }
    return this;
  }

  /** A copy of the field's definition with its column, as a list of one; empty for an unknown id. */
  getMetadata(id: string): (FieldDefinition & { index?: number })[] {
    if (id === ROW_NUMBER) {
      return [{ id, name: id }];
    }
    const index = this.columnOf(id);
    return index < 0 ? [] : [{ ...ObjectUtils.clone(this.fields[index]), index }];
  }

  getMetadataByIndex(column: number): FieldDefinition | undefined {
    return this.fields[column];
  }

  /** -1 for an id that names no field. */
  columnOf(id: string): number {
    return this.fields.findIndex((field) => field.id === id);
  }

  getMeasures(): string[] {
    return this._idsOf('Measure');
  }

  getDimensions(): string[] {
    return this._idsOf('Dimension');
  }

  getContext(): FlatTableMetadata['context'] {
    return this._metadata.context;
  }

  /** The rows as records by field id; the same list until another value is adopted. */
  getTable(): RowRecord[] {
    return (this._table ??= this._data.map((row) => this._toRecord(row)));
  }

  getRow(position: number): Cell[] | undefined {
    return this._data[position];
  }

  /** Replaces an existing row, but never its row number. The cells are stored as they are. */
  setRow(position: number, cells: readonly Cell[]): void {
    const old = this._data[position];
    if (!Array.isArray(old) || !Array.isArray(cells)) {
      return;
    }
    const last = this.fields.length - 1;
    const row = this.fields.map(({ id }, column) =>
      column === last && id === ROW_NUMBER ? old.at(-1) : cells[column],
    );

    this._data[position] = row;
    if (this._table) {
      this._table[position] = this._toRecord(row);
    }
  }

  /** The positions of the rows that hold exactly these values; unknown fields are ignored. */
  query(criteria: Record<string, unknown>): number[] {
    const tests = Object.entries(criteria)
      .map(([id, value]) => ({ column: this.columnOf(id), value }))
      .filter(({ column }) => column >= 0);

    return [...this._data.keys()].filter((row) =>
      tests.every(({ column, value }) => this._data[row][column] === value),
    );
  }

  /** Copies of these columns by field id; without ids, the rows. */
  columnDataInFields(ids?: readonly string[] | null): { data: Record<string, Cell[]> } | Cell[][] {
    if (!hasIds(ids)) {
      return [...this._data];
    }
    const columns = ids.map((id) => {
      const column = this.columnOf(id);
      return [id, this._data.map((row) => copyCell(row[column]))];
    });
    return { data: Object.fromEntries(columns) };
  }

  /** For each row copies of these cells, with their side data; without ids, the rows. */
  dataInFields(
    ids?: readonly string[] | null,
  ): { data: Cell[]; info: Record<string, unknown> | null }[] | Cell[][] {
    if (!hasIds(ids)) {
      return [...this._data];
    }
    if (ids[0] === ROW_NUMBER) {
      return this._data.map((_row, position) => ({ data: [position], info: null }));
    }
    const columns = ids.map((id) => this.columnOf(id));
    return this._data.map((row, position) => ({
      data: columns.map((column) => copyCell(row[column])),
      info: this._infoOf(position, columns),
    }));
  }

  /** Reads the side data of a type, by default the additional data, or adds that of known types. */
  info(type?: string): InfoEntry[];
  info(entries: readonly InfoEntry[]): this;
  info(given?: string | readonly InfoEntry[]): InfoEntry[] | this {
    if (given === undefined || given === null) {
      return this._infos.has('additionalData') ? this.info('additionalData') : [];
    }
    if (typeof given === 'string') {
      return [{ type: given, info: this._infos.get(given) }];
    }
    for (const entry of Array.isArray(given) ? given : []) {
      this._infos =
        FlatTableInfoHandler.get(entry?.type)?.process(this._infos, entry) ?? this._infos;
    }
    return this;
  }

  hasFakeData(): boolean {
    return this.fields.some(
      ({ isFake, semanticType }) =>
        isFake === true && (semanticType === 'Dimension' || semanticType === 'Measure'),
    );
  }

  /** The dimensions of the cells' rows and the cells themselves, by the names of their fields. */
  ctx2TableData(positions: CellPosition | readonly (CellPosition | null | undefined)[]): {
    dimension: RowRecord;
    measure: RowRecord;
  } {
    const dimension: RowRecord = {};
    const measure: RowRecord = {};

    for (const position of [positions].flat()) {
      for (const [column, cell] of (position && this._data[position.row]?.entries()) ?? []) {
        const { name, semanticType } = this.fields[column] ?? {};
        if (semanticType === 'Dimension') {
          setMember(dimension, String(name), cell);
        } else if (semanticType === 'Measure' && column === position!.col) {
          setMember(measure, String(name), cell);
        }
      }
    }
    return { dimension, measure };
  }

  toJSON(options?: { emptyDataset?: boolean }): DatasetJSON<FlatTableValue> {
    if (options?.emptyDataset === true) {
      return { id: JSON_ID, data: { metadata: this._copy(this._metadata), data: [] } };
    }
    const info = Array.from(this._infos, ([type, data]) => ({ type, info: this._copy(data) }));
    return { id: JSON_ID, data: this.data(), ...(info.length > 0 && { info }) };
  }

  destroy(): void {
    this._dataset = this._table = undefined;
    this._data = [];
    this._infos.clear();
  }

  private get _metadata(): FlatTableMetadata {
    return this._dataset?.metadata ?? { fields: [] };
  }

  private _copy<T>(value: T): T {
    return this._copies ? ObjectUtils.clone(value, true) : value;
  }

  protected _idsOf(semanticType: string): string[] {
    const context = this.contextEntries.map((entry) =>
      typeof entry === 'string' ? entry : entry?.id,
    );
    return this.fields
      .filter((field) => field.semanticType === semanticType && !context.includes(field.id))
      .map(({ id }) => id);
  }

  private _toRecord(row: readonly Cell[]): RowRecord {
    return Object.fromEntries(this.fields.map(({ id }, column) => [id, row[column]]));
  }

  /** Null while no type has any; from the first that has, the answers of all. */
  private _infoOf(row: number, columns: readonly number[]): Record<string, unknown> | null {
    let found: Record<string, unknown> | null = null;

    for (const [type, info] of this._infos) {
      const cells =
        info === null ? null : FlatTableInfoHandler.get(type)!.find(this._infos, row, columns);
      if (cells || (found && info !== null)) {
        (found ??= {})[type] = cells;
      }
    }
    return found;
  }
}

function hasIds(ids: readonly string[] | null | undefined): ids is readonly string[] {
  if (ids !== undefined && ids !== null && !Array.isArray(ids)) {
    FunctionUtils.error('Invalid Parameter');
  }
  return Boolean(ids?.length);
}

function copyCell(cell: Cell): Cell {
  return ObjectUtils.clone(cell, true);
}

export default FlatTableDataset;
