import { UniversalDate } from '../../ui/core/date/UniversalDate.ts';
import { DefaultCurrencyFormatLocaleFactory } from './defaultFormat/DefaultCurrencyFormatLocaleFactory.ts';
import { DefaultDateFormatLocaleFactory } from './defaultFormat/DefaultDateFormatLocaleFactory.ts';
import { DefaultDateTimeFormatLocaleFactory } from './defaultFormat/DefaultDateTimeFormatLocaleFactory.ts';
import { DefaultNumericFormatLocaleFactory } from './defaultFormat/DefaultNumericFormatLocaleFactory.ts';
import { DefaultShortDateFormatLocaleFactory } from './defaultFormat/DefaultShortDateFormatLocaleFactory.ts';
import { DefaultTimeFormatLocaleFactory } from './defaultFormat/DefaultTimeFormatLocaleFactory.ts';
import numbers from './GlobalizationNumericConstant.ts';
import { GlobalizationPreference } from './GlobalizationPreference.ts';
import { type CustomizedLocaleInfo, FLocalization } from './numericFormat/FLocalization.ts';
import { FT } from './numericFormat/FT.ts';
import { FTBoolean } from './numericFormat/FTBoolean.ts';
import BooleanUtil from './utils/BooleanUtil.ts';
import NumberUtil from './utils/NumberUtil.ts';

/**
 * The entry to the library of format codes, which both chart engines use: it formats values by
 * codes as spreadsheets write them, or by the names of the locale's default formats.
 */

export interface ColoredText<Value> {
  color: number;
  text: string | Value;
}

const SHORT_DATE = 'KAW_DEFAULT_SHORT_DATE_FORMAT';
const LONG_DATE = 'KAW_DEFAULT_LONG_DATE_FORMAT';
const DATE_TIME = 'KAW_DEFAULT_DATE_TIME_FORMAT';
const TIME = 'KAW_DEFAULT_TIME_FORMAT';

const DATE_FACTORIES = new Map([
  [LONG_DATE, DefaultDateFormatLocaleFactory],
  [SHORT_DATE, DefaultShortDateFormatLocaleFactory],
  [DATE_TIME, DefaultDateTimeFormatLocaleFactory],
  [TIME, DefaultTimeFormatLocaleFactory],
]);

const NAME_GROUPS = [
  'dayStrings',
  'shortDayStrings',
  'monthStrings',
  'shortMonthStrings',
  'amPms',
] as const;

/** Codes can come from data: no honest one is as long, or one of so many. */
const MAX_LENGTH = 1000;
const MAX_FORMATS = 1000;

/** Code or name → its format in the present locale. */
const formatsCache = new Map<string, FT>();

const NumericFormatManager = {
  DEFAULT_FORMAT_SHORT_DATE: SHORT_DATE,
  DEFAULT_FORMAT_LONG_DATE: LONG_DATE,
  DEFAULT_FORMAT_DATE_TIME: DATE_TIME,
  DEFAULT_FORMAT_TIME: TIME,
  DEFAULT_FORMAT_NUMBER: DefaultNumericFormatLocaleFactory.FORMAT_NAME,
  DEFAULT_FORMAT_BOOLEAN: FTBoolean.BOOLEAN_TOKEN,

  /**
   * The text of a value; the value itself where the code's section cannot show its kind.
   *
   * - `numericTest`: numeric texts count as numbers.
   * - `keepRawOnFailure`: a code that is not well formed gives the value back.
   * - `displayAsGiven`: the value reaches the format unconverted, so that a numeric text keeps all
   *   its digits and any text can reach the fourth section.
   */
  formatToText<Value>(
    value: Value,
    code: unknown,
    numericTest = true,
    keepRawOnFailure = false,
    displayAsGiven = false,
  ): string | Value {
    const format = NumericFormatManager.getFormat(code);
    if (!format) {
      return String(value ?? '');
    }
    format.color = undefined;
    if (keepRawOnFailure && !format.isParsedSuccess()) {
      return value;
    }

    if (displayAsGiven || typeof value === 'number' || isDate(value)) {
      return format.display(value ?? '');
    }
    if (numericTest && NumberUtil.isNumericValue(value)) {
      return String(format.display(Number(value)));
    }
    return format instanceof FTBoolean && BooleanUtil.isBooleanValue(value)
      ? format.display(value)
      : String(value ?? '');
  },

  /** As `formatToText`; on request together with the colour, where the section has one. */
  _format<Value>(
    value: Value,
    code: unknown,
    wantColour?: boolean,
    numericTest?: boolean,
    keepRawOnFailure?: boolean,
    displayAsGiven?: boolean,
  ): string | Value | ColoredText<Value> {
    const text = NumericFormatManager.formatToText(
      value,
      code,
      numericTest,
      keepRawOnFailure,
      displayAsGiven,
    );
    const hasColour = wantColour && (displayAsGiven || !isDate(value));
    const color = hasColour ? NumericFormatManager.getFormat(code)?.color : undefined;
    return color === undefined ? text : { color, text };
  },

  /**
   * The same object for the same code until the locale changes or more codes have come than a page has;
   * null where there is no code.
   */
  getFormat(code: unknown): FT | null {
    if (typeof code !== 'string' || code === '' || code.length > MAX_LENGTH) {
      return null;
    }
    let format = formatsCache.get(code);
    if (!format) {
      format = buildFormat(code);
      if (formatsCache.size >= MAX_FORMATS) {
        formatsCache.clear();
      }
      formatsCache.set(code, format);
    }
    return format;
  },

  /** Sets the preferred viewing locale, such as "en_US"; a change drops what was customised. */
  setPVL(locale: string | null, keepCustomised?: boolean): void {
    const preference = GlobalizationPreference.getInstance();
    const before = preference.pvl();
    preference.setPvl(locale);

    if (!before || before !== locale) {
      formatsCache.clear();
      if (!keepCustomised) {
        NumericFormatManager.setCustomizedLocaleInfo(null);
      }
    }
  },

  /** Holds for formats that are built from now on. `dropNames` takes the names out of the record. */
  setCustomizedLocaleInfo(info: CustomizedLocaleInfo | null, dropNames?: boolean): void {
    if (info && dropNames) {
      for (const group of NAME_GROUPS) {
        delete info[group];
      }
    }
    FLocalization.getInstance().setCustomizedLocaleInfo(info);
  },

  /** The one that codes are written with. */
  getDecimalSeparator(): string {
    return numbers.getParseDecimalSeparator();
  },
};

function isDate(value: unknown): boolean {
  return value instanceof Date || value instanceof UniversalDate;
}

function buildFormat(code: string): FT {
  const DateFactory = DATE_FACTORIES.get(code);
  if (DateFactory) {
    const factory = new DateFactory();
    return new FT(factory).parse(factory.getDefaultDateFormat());
  }
  if (DefaultNumericFormatLocaleFactory.isDefaultNumberFormat(code)) {
    const factory = new DefaultNumericFormatLocaleFactory(code);
    return new FT(null, factory).parse(factory.getDefaultNumericFormat());
  }
  if (DefaultCurrencyFormatLocaleFactory.isDefaultCurrencyFormat(code)) {
    const factory = new DefaultCurrencyFormatLocaleFactory(code);
    return new FT(null, factory).parse(factory.getDefaultCurrencyFormat());
  }
  return (code === FTBoolean.BOOLEAN_TOKEN ? new FTBoolean() : new FT()).parse(code);
}

export default NumericFormatManager;
