import type { DataModelOptions } from '../../framework/binding/types.ts';
import type { Cell } from '../../framework/chartmodel/datasetTypes.ts';
import type { DimensionObject, DimensionValue } from '../../framework/chartmodel/types.ts';
import LangManager from '../../framework/common/lang/LangManager.ts';
import Logger from '../../framework/common/log/Logger.ts';
import Constants from '../../framework/common/util/Constants.ts';
import DataUtils from '../../framework/common/util/DataUtils.ts';
import FiscalUtil from '../../framework/common/util/FiscalUtil.ts';
import TimeUtil from '../../framework/common/util/TimeUtil.ts';

/** Serves one column of one pass. */
export interface RawDataParser {
  parse(cell: Cell, isFiscal?: boolean): DimensionValue;
}

const PLAIN_PARSER: RawDataParser = { parse: (cell) => cell ?? null };

/** Chooses how the cells of a column are read: dates on a time axis become times, all else stays. */
const RawDataParserFactory = {
  get(dataType: string | undefined, options: DataModelOptions = {}, feed?: string): RawDataParser {
    const isTime = feed === 'timeAxis' && dataType?.toLowerCase() === Constants.DATA_TYPE.DATE;
    return isTime ? new DateRawDataParser(options) : PLAIN_PARSER;
  },
};

/** Gives each cell its time, cut to the finest level of the axis, so that one period has one value. */
class DateRawDataParser implements RawDataParser {
  private readonly _options: DataModelOptions;
  private readonly _truncated = new Map<number, number>();

  constructor(options: DataModelOptions) {
    this._options = options;
  }

  /** Null for a cell without a value, and for one that is no date, which is logged. */
  parse(cell: Cell, isFiscal = false): DimensionValue {
    const given = DataUtils.getDimensionValue(cell) ?? null;
    if (given === null) {
      return null;
    }
    const v = isFiscal ? Number.parseInt(String(given), 10) : given;
    const time = isFiscal
      ? this._quantityOf(Number(v))
      : TimeUtil.timeGiven(v, this._options.showAsUTC);

    if (Number.isNaN(time)) {
      if (!this._options.skipDateChecking) {
        Logger.error(LangManager.get('IDS_ERROR_DATE_HAVE_INVALID_FORMAT'));
      }
      return null;
    }
    const parsed: DimensionObject = { parsedValue: this._truncate(time, isFiscal), v };
    if (cell && !DataUtils.isPlainValue(cell) && (cell.d ?? null) !== null) {
      parsed.d = cell.d;
    }
    return parsed;
  }

  private _quantityOf(stamp: number): number {
    const { fiscalObj } = this._options;
    return fiscalObj ? (FiscalUtil.fiscalToQuantity(stamp, fiscalObj) ?? Number.NaN) : stamp;
  }

  private _truncate(time: number, isFiscal: boolean): number {
    const { dataTimeLevel, showAsUTC, fiscalObj, weekConfig } = this._options;
    if (!dataTimeLevel || (dataTimeLevel === Constants.FISCAL.YEAR && !isFiscal)) {
      return time;
    }
    let start = this._truncated.get(time);
    if (start === undefined) {
      start = TimeUtil.truncate(time, dataTimeLevel, showAsUTC, fiscalObj, weekConfig) ?? time;
      this._truncated.set(time, start);
    }
    return start;
  }
}

export default RawDataParserFactory;
