/*
 * Turns the values of dynamic date options into text and text back into values. Both directions
 * start from the same library text, found by the key of the option: `format` fills its
 * placeholders, while `parse` makes a regular expression of it and reads what the placeholders
 * captured. Dates, months and years pass in both directions through formatters that are created on
 * first use and kept by the instance; counts pass through one number format. What is written can
 * thus be read back only while both sides share these texts and formats.
 */
import Formatting from '../base/i18n/Formatting.ts';
import escapeRegExp from '../base/strings/escapeRegExp.ts';
import { UniversalDate } from '../ui/core/date/UniversalDate.ts';
import { DateFormat, type DateFormatOptions } from '../ui/core/format/DateFormat.ts';
import { NumberFormat } from '../ui/core/format/NumberFormat.ts';
import { Locale } from '../ui/core/Locale.ts';
import { LocaleData } from '../ui/core/LocaleData.ts';
import { DayDate } from '../ui/unified/DayDate.ts';
import fieldDates from './datePicker/fieldDates.ts';
import dynamicDateKeys, {
  type DynamicDateValue,
  type ValueKind,
} from './dynamicDate/dynamicDateKeys.ts';
import getText from './shared/getText.ts';
import './library.ts';

type NumberOptions = Exclude<Parameters<typeof NumberFormat.getIntegerInstance>[0], Locale>;
type Values = DynamicDateValue['values'];

export interface DynamicDateFormatOptions {
  date?: DateFormatOptions;
  datetime?: DateFormatOptions;
  month?: DateFormatOptions;
  year?: DateFormatOptions;
  int?: NumberOptions;
}

/**
 * Options that count days, each with the option that names the same day when the count is 1.
 */
const ONE_DAY = new Map([
  ['LASTDAYS', 'YESTERDAY'],
  ['NEXTDAYS', 'TOMORROW'],
]);

/** Writes the values of the standard options, and reads them back. The texts of the library are its grammar. */
export class DynamicDateFormat {
  static readonly oDefaultDynamicDateFormat = {
    date: { strictParsing: true },
    datetime: { strictParsing: true },
    month: { pattern: 'LLLL' },
    year: { pattern: 'yyyy' },
    int: {},
  };

  readonly oLocale: Locale;
  readonly oLocaleData: LocaleData;
  readonly oOriginalFormatOptions: Required<DynamicDateFormatOptions>;

  /**
   * Keyed by kind and interval, as in "date false". Entries are never renewed, so other options or
   * another locale need a new instance.
   */
  private readonly formats = new Map<string, DateFormat>();
  private readonly numbers: NumberFormat;

  /** Each group of options is merged over its defaults. */
  static createInstance(
    options?: DynamicDateFormatOptions | Locale | null,
    locale?: Locale | null,
  ): DynamicDateFormat {
    return options instanceof Locale
      ? new DynamicDateFormat({}, options)
      : new DynamicDateFormat(options ?? {}, locale ?? new Locale(Formatting.getLanguageTag()));
  }

  constructor(options: DynamicDateFormatOptions, locale: Locale) {
    const defaults = DynamicDateFormat.oDefaultDynamicDateFormat;
    // a Japanese year says nothing without its era
    const hasEras = Formatting.getCalendarType() === 'Japanese';
    this.oLocale = locale;
    this.oLocaleData = LocaleData.getInstance(locale);
    // The merge is shallow and goes group by group: `date: { style: 'short' }` still keeps
    // `strictParsing: true`, and groups that are not given keep their defaults.
    this.oOriginalFormatOptions = {
      date: { ...defaults.date, ...options.date },
      datetime: { ...defaults.datetime, ...options.datetime },
      month: { ...defaults.month, ...options.month },
      year: { ...(hasEras ? { format: 'y' } : defaults.year), ...options.year },
      int: { ...defaults.int, ...options.int },
    };
    this.numbers = NumberFormat.getIntegerInstance(this.oOriginalFormatOptions.int, locale);
  }

  /** The last or next 0 days are today, and 1 day is yesterday or tomorrow, unless `keepsCount` is set. */
  format({ operator, values }: DynamicDateValue, keepsCount = false): string {
    // Stays undefined for other operators, so neither comparison below can hold for them. With
    // LASTDAYS, 0 gives the text of TODAY even if `keepsCount` is set, and 1 gives that of
    // YESTERDAY only if it is not.
    const count = ONE_DAY.has(operator) ? Number(values[0]) : undefined;
    if (count === 0 || (count === 1 && !keepsCount)) {
      return getText(textKeyOf(count === 0 ? 'TODAY' : String(ONE_DAY.get(operator))));
    }
    return getText(textKeyOf(operator), ...this.writeValues(operator, values));
  }

  /** Nothing where the text is no value of that option. */
  parse(text: string, key: string): DynamicDateValue | undefined {
    // The capturing group keeps the placeholder numbers in the result: "Last {0} days" becomes
    // "Last ", "0", " days". Odd positions are therefore always numbers, and even ones literal
    // text.
    const pieces = getText(textKeyOf(key)).split(/\{(\d)\}/);
    const indexes = pieces.filter((_, position) => position % 2).map(Number);
    const kinds = dynamicDateKeys.kindsOf(key);
    const source = pieces.map((piece, position) =>
      position % 2 ? this.toGroup(kinds[Number(piece)]) : escapeRegExp(piece),
    );
    const match = new RegExp(`^${source.join('')}$`, 'i').exec(text);
    const values = kinds.flatMap((kind, index) => {
      // A translation may put {1} before {0}. Captures follow the order in the text, values the
      // order of the parameters: with `indexes` [1, 0], parameter 0 is read from the second
      // capture.
      const captured = match?.[indexes.indexOf(index) + 1];
      // An empty or unreadable capture adds nothing, and the length check below then rejects the
      // whole text. A count of 0 or the month 0 is kept, as `??` replaces only null and undefined.
      return captured ? (this.readValue(captured, kind) ?? []) : [];
    });
    if (!match || values.length < kinds.length) {
      return undefined;
    }
    if (key === 'TODAYFROMTO') {
      const [first, last] = values.map(Number).sort((one, other) => one - other);
      // The first value counts backwards from today, so its sign is turned: -3 and 5 are read as
      // [3, 5]. Calculating with 0 also keeps a negative zero out of the values.
      return { operator: key, values: [0 - first, 0 + last] };
    }
    return { operator: key, values };
  }

  /** What `toDates` gives, as one date or an interval. */
  formatDates([start, end]: UniversalDate[], withTimes: boolean): string {
    const format = this.getFormat(withTimes ? 'datetime' : 'date', true);
    // An open range has only one boundary, so `end` may be undefined; an empty list gives an empty
    // text.
    return start ? String(format.format([start.getJSDate(), end?.getJSDate()])) : '';
  }

  private writeValues(operator: string, values: (Values[number] | UniversalDate)[]): string[] {
    if (operator === 'SPECIFICMONTH' || operator === 'SPECIFICMONTHINYEAR') {
      // SPECIFICMONTH has no year among its values, so the current one stands in. Months count
      // from 0, as in the index that `readValue` returns.
      const [month, year = DayDate.today().getYear()] = values.map(Number);
      const first = new DayDate(year, month, 1).toLocalJSDate();
      return [this.getFormat('month').format(first), this.getFormat('year').format(first)];
    }
    if (operator === 'TODAYFROMTO') {
      // The reverse of the step in `parse`: [3, 5] becomes the offsets -3 and 5. Sorting puts the
      // earlier day first, so [-2, 5] is written as +2 and +5.
      const offsets = [0 - Number(values[0]), Number(values[1])].sort((one, other) => one - other);
      return offsets.map((offset, index) => {
        // Zero has no sign of its own, so its place decides: as the first offset it gets the minus
        // sign, as the second the plus sign. The number itself is written without a sign, since
        // the sign is put before it here.
        const isBefore = offset < 0 || (offset === 0 && index === 0);
        const sign = this.oLocaleData.getNumberSymbol(isBefore ? 'minusSign' : 'plusSign');
        return sign + this.numbers.format(Math.abs(offset));
      });
    }

    const kind = dynamicDateKeys.kindsOf(operator)[0] === 'datetime' ? 'datetime' : 'date';
    return values.map((given) => {
      // Dates may come wrapped as `UniversalDate`, while the formatter is given plain dates.
      // Values that are neither dates nor numbers are written as they are.
      const value = given instanceof UniversalDate ? given.getJSDate() : given;
      if (fieldDates.isDate(value)) {
        return this.getFormat(kind).format(value);
      }
      return String(typeof value === 'number' ? this.numbers.format(value) : value);
    });
  }

  /** Both the name of a month and the year after it may have blanks. */
  private toGroup(kind: ValueKind): string {
    // Listing the names fixes where the month ends. Two groups of `(.*)` side by side could split
    // at the wrong blank.
    return kind === 'month' ? `(${this.getMonthNames().map(escapeRegExp).join('|')})` : '(.*)';
  }

  private getMonthNames(): string[] {
    // The names come from the format that also writes months, so a custom month pattern applies to
    // reading as well. The position in the list is the value of the month.
    const january = DayDate.today().startOfYear();
    return Array.from({ length: 12 }, (_, month) =>
      String(this.getFormat('month').format(january.startOfMonth(month).toLocalJSDate())),
    );
  }

  private readValue(text: string, kind: ValueKind): Date | number | undefined {
    if (kind === 'int') {
      // `Number(null)` would be 0, so a failed parse has to become NaN first, or unreadable text
      // would count as 0 days.
      const count = Number(this.numbers.parse(text) ?? Number.NaN);
      return Number.isFinite(count) ? count : undefined;
    }
    if (kind === 'month') {
      const month = this.getMonthNames().indexOf(text);
      return month < 0 ? undefined : month;
    }

    const format = this.getFormat(kind);
    const date = format.parse(text);
    const day = date && DayDate.fromLocalJSDate(date);
    // A text can match the pattern and still give a day outside the supported range; it then
    // counts as unreadable.
    if (!date || !day?.isSupported()) {
      return undefined;
    }
    return kind === 'year' ? day.getYear() : date;
  }

  /** "Yesterday" and "in 3 days" are the texts of options, and no dates. */
  private getFormat(kind: Exclude<ValueKind, 'int'>, interval = false): DateFormat {
    const name = `${kind} ${interval}`;
    let format = this.formats.get(name);
    if (!format) {
      // The order matters: given options may replace `strictParsing`, but not the two interval
      // settings, on which the cache key and `formatDates` rely.
      const options = {
        strictParsing: true,
        ...this.oOriginalFormatOptions[kind],
        interval,
        singleIntervalValue: interval,
      };
      const info = kind === 'datetime' ? DateFormat.oDateTimeInfo : DateFormat.oDateInfo;
      // a year has no other patterns to fall back on
      format = DateFormat.createInstance(options, this.oLocale, info, kind === 'year');
      // The fallback formats need the same change, as they could otherwise still read a relative
      // text as a date. Interval formats are left as they are, since they are used only for
      // writing.
      for (const each of interval ? [] : [format, ...format.aFallbackFormats]) {
        each.parseRelative = () => null;
      }
      this.formats.set(name, format);
    }
    return format;
  }
}

export default DynamicDateFormat;

function textKeyOf(operator: string): string {
  return `DYNAMIC_DATE_${operator.toUpperCase()}_FORMAT`;
}
