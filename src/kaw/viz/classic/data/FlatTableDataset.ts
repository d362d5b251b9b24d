import type { Cell, FlatTableValue } from '../../framework/chartmodel/datasetTypes.ts';
import Base from '../../framework/chartmodel/FlatTableDataset.ts';
import refuse from '../../framework/common/util/refuse.ts';

/** The flat table of classic charts, whose measure cells are all numbers or null. */
export class FlatTableDataset extends Base {
  override data(): FlatTableValue;
  override data(value: FlatTableValue): this;
  override data(value?: FlatTableValue): FlatTableValue | this {
    if (value === undefined) {
      return super.data();
    }
    if (!value?.data) {
      refuse('IDS_ERROR_FLATTABLE_INVALID_DATA_PARAM');
    }
    super.data(value);
    this._roundLargeNumbers();
    return this;
  }

  override columnDataInFields(
    ids?: readonly string[] | null,
  ): { data: Record<string, Cell[]> } | Cell[][] {
    const columns = super.columnDataInFields(ids);
    return Array.isArray(columns) || this._data.length > 0 ? columns : { data: {} };
  }

  _getAllColumnIds(): string[] {
    return this.fields.map(({ id }) => id);
  }

  _getColumnIdOfSemanticType(type: string): string[] {
    return this._idsOf(type);
  }

  /** The table has kept the text of numbers that are too large to be exact. */
  private _roundLargeNumbers(): void {
    for (const [column, { semanticType }] of this.fields.entries()) {
      for (const row of semanticType === 'Measure' ? this._data : []) {
        if (typeof row[column] === 'string') {
          row[column] = Number(row[column]);
        }
      }
    }
  }
}

export default FlatTableDataset;
