import isPlainObject from '../../../base/util/isPlainObject.ts';
import type { Cell, FlatTableValue, InfoEntry } from '../../framework/chartmodel/datasetTypes.ts';
import type { FlatTableOptions } from '../../framework/chartmodel/FlatTableDataset.ts';
import FlatTable from '../../framework/chartmodel/FlatTableDataset.ts';
import warnOfMisuse from '../warnOfMisuse.ts';

/** `kaw.viz.api.data.FlatTableDataset`: rows of cells, with a field for each column. */
export class FlatTableDataset {
  /** By this the kinds of dataset are told apart. It goes with `destroy`, as does the table. */
  type: string | undefined = 'kaw.viz.api.data.FlatTableDataset';
  _FlatTableD: FlatTable;

  /** The value is copied unless the options say `skipCloneData`; they may also stand alone. */
  constructor(value?: FlatTableValue | FlatTableOptions, options?: FlatTableOptions) {
    const isOptions =
      !options && isPlainObject(value) && 'skipCloneData' in value && !('data' in value);

    this._FlatTableD = isOptions
      ? this._createTable(undefined, value as FlatTableOptions)
      : this._createTable(value as FlatTableValue, options);
  }

  /** For anything but a saved flat table, the dataset that is answered holds no table. */
  static fromJSON(form: unknown, options?: FlatTableOptions): FlatTableDataset {
    return Object.assign(new FlatTableDataset(), {
      _FlatTableD: FlatTable.fromJSON(form, options),
    });
  }

  /** Sets the fields and rows, or without an argument answers them. */
  data(): FlatTableValue;
  data(value: FlatTableValue): FlatTable;
  data(value?: FlatTableValue) {
    return value ? this._FlatTableD.data(value) : this._FlatTableD.data();
  }

  /** Applies a list of infos, or answers all or those of one type. */
  info(type?: string): InfoEntry[];
  info(entries: InfoEntry[]): FlatTable;
  info(given?: string | InfoEntry[]) {
    return Array.isArray(given) ? this._FlatTableD.info(given) : this._FlatTableD.info(given);
  }

  /** A list with the field and its column's `index`; empty for a field that is not there. */
  metadata(fieldId: string) {
    return fieldId === null || fieldId === undefined
      ? warnOfMisuse()
      : this._FlatTableD.getMetadata(fieldId);
  }

  measures() {
    return this._FlatTableD.getMeasures();
  }

  dimensions() {
    return this._FlatTableD.getDimensions();
  }

  /** The rows as records by field id. */
  table() {
    return this._FlatTableD.getTable();
  }

  /** Answers the row, or replaces its cells. */
  row(index: number, cells?: readonly Cell[]) {
    if (typeof index !== 'number') {
      return undefined;
    }
    return Array.isArray(cells) || isPlainObject(cells)
      ? this._FlatTableD.setRow(index, cells)
      : this._FlatTableD.getRow(index);
  }

  dataInFields(...given: Parameters<FlatTable['dataInFields']>) {
    return this._FlatTableD.dataInFields(...given);
  }

  getContext() {
    return this._FlatTableD.getContext();
  }

  hasFakeData(): boolean {
    return this._FlatTableD.hasFakeData();
  }

  toJSON(options?: { emptyDataset?: boolean }) {
    return this._FlatTableD.toJSON(options);
  }

  destroy(): void {
    this._FlatTableD?.destroy();
    Object.assign(this, { _FlatTableD: undefined, type: undefined });
  }

  protected _createTable(...given: ConstructorParameters<typeof FlatTable>): FlatTable {
    return new FlatTable(...given);
  }
}

export default FlatTableDataset;
