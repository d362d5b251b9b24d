import Constants from './Constants.ts';
import DataUtils from './DataUtils.ts';
import { FiscalCalendar } from './fiscal/FiscalCalendar.ts';
import fiscalSettings, { type FiscalSettings } from './fiscal/fiscalSettings.ts';

/**
 * Fiscal time. Data holds stamps: a year (2021), or a year and its period (2021007). Scales hold
 * quantities: a continuous count of periods, which they place as they would place milliseconds.
 */

export type { FiscalObject, FiscalSettings } from './fiscal/fiscalSettings.ts';

export interface FiscalValue {
  fiscalYear: number;
  fiscalPeriod: number;
  /** The stamp as a text. */
  fiscalString: string;
}

interface DateField {
  dataType?: string;
  timeUnitType?: string;
}

/** As much of a public flat-table dataset as tells the kind of its time. */
interface DatasetWithFields {
  _FlatTableD?: { _dataset?: { metadata?: { fields?: readonly DateField[] } } };
}

const { FISCAL } = Constants;
/** Stamps below it are bare years. */
const YEAR_THRESHOLD = 10_000;

const FiscalUtil = {
  extractFiscalObj: fiscalSettings.extractFiscalObj,
  getUnitType: fiscalSettings.getUnitType,
  hasFiscalLevel: fiscalSettings.hasFiscalLevel,

  /** Whether the first date field of a dataset is a fiscal one. */
  isFiscal(dataset: unknown): boolean {
    const fields = (dataset as DatasetWithFields | null | undefined)?._FlatTableD?._dataset
      ?.metadata?.fields;
    const unitType = fields?.find((field) => field.dataType === 'Date')?.timeUnitType;
    return unitType === FISCAL.UNITTYPE_YEAR || unitType === FISCAL.UNITTYPE_YEARPERIOD;
  },

  /** Null for a period that its year lacks; a value that is no stamp comes back as it is. */
  fiscalToQuantity<T>(value: T, settings?: FiscalSettings): number | null | T {
    const { year, period } = readStamp(value);
    if (Number.isNaN(year)) {
      return value;
    }
    const calendar = new FiscalCalendar(settings);
    return period > calendar.periodsIn(year) ? null : calendar.startOf(year) + period - 1;
  },

  fiscalStampToObj(stamp: number | string, settings?: FiscalSettings): FiscalValue {
    const { year, period } = readStamp(stamp);
    return toFiscalValue(year, period, settings);
  },

  /** A quantity between two periods belongs to the earlier one. */
  quantityToFiscal(quantity: number, settings?: FiscalSettings): FiscalValue {
    const calendar = new FiscalCalendar(settings);
    const year = calendar.yearOf(quantity);
    return toFiscalValue(year, Math.floor(quantity) - calendar.startOf(year) + 1, settings);
  },

  /** The first period of the quantity's year. */
  fiscalYearFloor(quantity: number, settings?: FiscalSettings): number {
    const calendar = new FiscalCalendar(settings);
    return calendar.startOf(calendar.yearOf(quantity));
  },

  /** The last period of the quantity's year. */
  fiscalYearCeil(quantity: number, settings?: FiscalSettings): number {
    return FiscalUtil.nextFiscalStamp(quantity, settings) - 1;
  },

  /** The first period of the following year. */
  nextFiscalStamp(quantity: number, settings?: FiscalSettings): number {
    const calendar = new FiscalCalendar(settings);
    return calendar.startOf(calendar.yearOf(quantity) + 1);
  },

  /** How many years start between two quantities, both included. */
  getFiscalYearNumber(start: number, end: number, settings?: FiscalSettings): number {
    const calendar = new FiscalCalendar(settings);
    return Math.max(0, calendar.yearOf(end) - calendar.firstYearFrom(start) + 1);
  },

  /** Ticks of periods. They begin anew in each year, and leave a whole step before its end. */
  pickPeriodValues(
    start: number,
    end: number,
    step: number,
    maxCount?: number | false | null,
    _unused?: unknown,
    settings?: FiscalSettings,
  ): number[] {
    const calendar = new FiscalCalendar(settings);
    const stride = Math.max(step || 1, 1);
    const ticks: number[] = [];

    let quantity = Math.ceil(start);
    while (quantity <= end && !(maxCount && ticks.length >= maxCount)) {
      const nextYear = calendar.startOf(calendar.yearOf(quantity) + 1);
      if (quantity + stride <= nextYear) {
        ticks.push(quantity);
      }
      quantity = Math.min(quantity + stride, nextYear);
    }
    return ticks;
  },

  /** Ticks at the starts of years. */
  pickYearValues(
    start: number,
    end: number,
    step: number,
    maxCount?: number | false | null,
    settings?: FiscalSettings,
  ): number[] {
    const calendar = new FiscalCalendar(settings);
    const lastYear = calendar.yearOf(end);
    const ticks: number[] = [];

    let year = calendar.firstYearFrom(start);
    while (year <= lastYear && !(maxCount && ticks.length >= maxCount)) {
      ticks.push(calendar.startOf(year));
      year += Math.max(step || 1, 1);
    }
    return ticks;
  },

  /** Gives each entry a copy of its data that lacks the first of its parsed values. */
  removeParsedValues(record: { data: { data: Record<string, unknown> }[] }): void {
    for (const entry of record.data) {
      const data = { ...entry.data };
      const parsedKey = Object.keys(data)
        .map((key) => key + DataUtils.DIMENSION_PARSED_VALUE_SUFFIX)
        .find((key) => data[key] !== undefined && data[key] !== null);
      if (parsedKey) {
        delete data[parsedKey];
      }
      entry.data = data;
    }
  },

  /**
   * Gives a tooltip's row of a fiscal stamp the value of a date row, whose `day` is the stamp's
   * text. Other rows stay as they are.
   */
  tooltipDataToDate<Row extends { value?: unknown; bValueDate?: boolean }>(row: Row): Row {
    if (row.bValueDate && (typeof row.value === 'number' || typeof row.value === 'string')) {
      row.value = { day: String(row.value) };
    }
    return row;
  },
};

function readStamp(value: unknown): { year: number; period: number } {
  const stamp = Number.parseInt(String(value), 10);
  return stamp < YEAR_THRESHOLD
    ? { year: stamp, period: 1 }
    : { year: Math.floor(stamp / 1000), period: stamp % 1000 };
}

function toFiscalValue(year: number, period: number, settings: FiscalSettings): FiscalValue {
  const hasPeriod = fiscalSettings.getUnitType(settings) === FISCAL.UNITTYPE_YEARPERIOD;
  return {
    fiscalYear: year,
    fiscalPeriod: period,
    fiscalString: `${year}${hasPeriod ? String(period).padStart(3, '0') : ''}`,
  };
}

export default FiscalUtil;
