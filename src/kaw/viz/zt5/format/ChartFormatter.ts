/*
 * Turns a chart value and the name of a pattern into text by way of the framework's number,
 * currency, file size and date formats. PATTERNS holds factories, so loading the module makes no
 * format yet; `_functionOf` runs a factory when its pattern is first asked for and keeps the
 * resulting function. `format` sorts out what can't be formatted before it looks for that
 * function. One shared instance holds the kept functions, which last until the language changes.
 */
import Localization from '../../../base/i18n/Localization.ts';
import { ZT5Date } from '../../../ui/core/date/ZT5Date.ts';
import { DateFormat } from '../../../ui/core/format/DateFormat.ts';
import { FileSizeFormat } from '../../../ui/core/format/FileSizeFormat.ts';
import { NumberFormat, type NumberFormatOptions } from '../../../ui/core/format/NumberFormat.ts';
import FormatManager from '../../framework/common/format/FormatManager.ts';

/** For dates the second argument says whether they are shown in UTC. */
// biome-ignore lint/suspicious/noExplicitAny: formatters take what they format
type FormatFunction = (value: any, extra?: unknown) => unknown;
type DateOptions = Parameters<typeof DateFormat.getDateTimeInstance>[0];

/** Each entry makes the function of its pattern, in the language of that moment. */
const PATTERNS = new Map(
  Object.entries<() => FormatFunction>({
    ShortInteger: number('getIntegerInstance', { style: 'short' }),
    StandardInteger: number('getIntegerInstance', { groupingEnabled: true }),
    ShortFloat: number('getFloatInstance', { style: 'short' }),
    ShortFloat_MFD2: number('getFloatInstance', { style: 'short', maxFractionDigits: 2 }),
    StandardFloat: number('getFloatInstance', {}),
    LongFloat: number('getFloatInstance', { style: 'long' }),
    StandardPercent: number('getPercentInstance', {}),
    StandardPercent_MFD2: number('getPercentInstance', { maxFractionDigits: 2 }),
    Percent: number('getPercentInstance', { maxFractionDigits: 0 }),
    StandardCurrency: currency({}),
    Currency: currency({ showMeasure: false }),
    BinaryFileSize: fileSize(true),
    DecimalFileSize: fileSize(false),
    MediumYear: date({ format: 'y' }),
    MediumMonth: date({ format: 'MMM' }),
    MediumDay: date({ format: 'd' }),
    MediumHour: date({ format: 'j' }),
    MediumMinute: date({ format: 'jm' }),
    MediumSecond: date({ format: 'jms' }),
    YearMonthDay: date({ format: 'yMMMd' }),
    YearMonth: date({ format: 'yMMM' }),
    YearQuarter: date({ format: 'yQQQ' }),
    Quarter: date({ pattern: 'QQQ' }),
    Week: date({ pattern: 'www' }),
    WeekYear: date({ pattern: 'Y' }),
    'MMM d': date({ format: 'MMMd' }),
    MMM: date({ pattern: 'MMM' }),
    d: date({ pattern: 'd' }),
    'hh:00': date({ pattern: "HH:'00'" }),
    'hh:mm': date({ format: 'jm' }),
    'hh:mm:ss': date({ format: 'jms' }),
    "ss''": date({ pattern: "ss''''" }),
  }),
);

const KEY = Symbol();
let instance: ChartFormatter | undefined;

/** Formats chart values by the names of patterns, with the framework's formats. */
export class ChartFormatter {
  private readonly _functions = new Map<string, FormatFunction>();
  private _locale: string | undefined;

  /**
   * The symbol isn't exported, so at run time, where `private` no longer counts, code outside this
   * module can't pass the check.
   */
  private constructor(key: symbol) {
    if (key !== KEY) {
      throw new Error('This object cannot be instantiated');
    }
  }

  static getInstance(): ChartFormatter {
    return (instance ??= new ChartFormatter(KEY));
  }

  /** What is no number stays as it is. An unknown pattern is left to the engine's own formatter. */
  format(value: unknown, pattern?: unknown, extra?: unknown): unknown {
    // A list skips the number test, since one such as [12.5, 'EUR'] gives NaN and would come back
    // unformatted. Null and an empty text count as 0 here, so they go on to the pattern's
    // function.
    if (!pattern || (!Array.isArray(value) && Number.isNaN(Number(value)))) {
      return value;
    }
    const format = this._functionOf(String(pattern));
    return format ? format(value, extra) : FormatManager.DEFAULT_FORMATTED_VALUE;
  }

  private _functionOf(pattern: string): FormatFunction | undefined {
    const create = PATTERNS.get(pattern);

    // This has to come before the lookup: otherwise a function made for the former language would
    // be found again. On the first call `_locale` is undefined, and clearing the empty map does
    // nothing.
    if (this._locale !== Localization.getLanguage()) {
      this._locale = Localization.getLanguage();
      this._functions.clear();
    }
    // An unknown pattern has no factory, so nothing is stored and the lookup below gives
    // undefined.
    if (create && !this._functions.has(pattern)) {
      this._functions.set(pattern, create());
    }
    return this._functions.get(pattern);
  }
}

export default ChartFormatter;

function number(
  kind: `get${'Integer' | 'Float' | 'Percent'}Instance`,
  options: NumberFormatOptions,
) {
  return (): FormatFunction => {
    // Made once per run of the factory; the returned function uses it for each value until the
    // cache is emptied.
    const format = NumberFormat[kind](options);
    return (value) => format.format(value);
  };
}

/** The value may be a list of the amount and its currency. */
function currency(options: NumberFormatOptions) {
  return (): FormatFunction => {
    const format = NumberFormat.getCurrencyInstance(options);
    return (value) => format.format(value);
  };
}

function fileSize(binaryFilesize: boolean) {
  return (): FormatFunction => {
    const format = FileSizeFormat.getInstance({ binaryFilesize });
    return (value) => format.format(value);
  };
}

function date(options: DateOptions) {
  return (): FormatFunction => {
    const format = DateFormat.getDateTimeInstance(options);
    // Number lets milliseconds arrive as a text, such as "86400000". UTC takes a strict true; a
    // missing argument or the text "true" doesn't select it.
    return (value, isUTC) => format.format(ZT5Date.getInstance(Number(value)), isUTC === true);
  };
}
