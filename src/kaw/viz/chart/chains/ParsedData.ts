import Bindings from '../../framework/binding/Bindings.ts';
import type { PassInput } from '../../framework/binding/ChainRegistry.ts';
import type { FieldDefinition } from '../../framework/chartmodel/datasetTypes.ts';
import type { DimensionValue, MeasureValue } from '../../framework/chartmodel/types.ts';
import Constants from '../../framework/common/util/Constants.ts';
import DataUtils from '../../framework/common/util/DataUtils.ts';
import FiscalUtil from '../../framework/common/util/FiscalUtil.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import RawDataParserFactory from './RawDataParserFactory.ts';

const { FISCAL } = Constants;
const ROW_NUMBER = Constants.BINDING.CONTEXT_ID_NAME;

/**
 * The columns of a flat table as one pass reads them: copied and parsed once, missing cells as null.
 * Rows with a fiscal period that does not exist are left out of every column alike.
 */
export class ParsedData {
  private readonly _input: PassInput;
  private readonly _boundIds: readonly string[];
  /** The positions in the table of the rows that take part. */
  private readonly _rows: readonly number[];
  private readonly _columns = new Map<string, DimensionValue[]>();

  constructor(input: PassInput) {
    this._input = input;
    this._boundIds = input.bindings.flatMap(({ source }) => Bindings.fieldIds(source));
    this._rows = this._validRows();
  }

  get rowCount(): number {
    return this._rows.length;
  }

  field(id: string): FieldDefinition | undefined {
    const { table } = this._input;
    return id === ROW_NUMBER ? { id, name: id } : table.fields[table.columnOf(id)];
  }

  column(id: string): readonly DimensionValue[] {
    let column = this._columns.get(id);
    if (!column) {
      column = id === ROW_NUMBER ? [...this._rows] : this._parse(id);
      this._columns.set(id, column);
    }
    return column;
  }

  /** The table has made sure of what the cells of a measure are. */
  measureColumn(id: string): readonly MeasureValue[] {
    return this.column(id) as MeasureValue[];
  }

  /** Bound dates are times when the first feed to be read is the time axis. */
  private _parse(id: string): DimensionValue[] {
    const { table, options, dimensions } = this._input;
    const index = table.columnOf(id);
    const { dataType, timeUnitType } = table.fields[index] ?? {};
    const parser = RawDataParserFactory.get(
      dataType,
      options,
      this._boundIds.includes(id) ? dimensions[0] : undefined,
    );
    const isFiscal =
      dataType === 'Date' &&
      (timeUnitType === FISCAL.UNITTYPE_YEAR || timeUnitType === FISCAL.UNITTYPE_YEARPERIOD);

    return this._rows.map((row) =>
      parser.parse(ObjectUtils.clone(table._data[row][index], true), isFiscal),
    );
  }

  private _validRows(): number[] {
    const { table, options } = this._input;
    const rows = [...table._data.keys()];
    const id = this._boundIds.find((bound) =>
      this.field(bound)?.timeUnitType?.startsWith(FISCAL.UNITTYPE_PREFIX),
    );
    if (id === undefined || !FiscalUtil.isFiscal({ _FlatTableD: table })) {
      return rows;
    }
    const index = table.columnOf(id);

    return rows.filter((row) => {
      const quantity = FiscalUtil.fiscalToQuantity(
        DataUtils.getDimensionValue(table._data[row][index]),
        options.fiscalObj,
      );
      return quantity !== null && !Number.isNaN(Number(quantity));
    });
  }
}

export default ParsedData;
