import Localization from '../../../../base/i18n/Localization.ts';
import NumericFormatManager from '../../../../common/globalization/NumericFormatManager.ts';
import serialDays from '../../../../common/globalization/utils/serialDays.ts';
import { UniversalDate } from '../../../../ui/core/date/UniversalDate.ts';
import { ZT5Date } from '../../../../ui/core/date/ZT5Date.ts';

/** The default formatter of charts: it formats by the codes of `kaw.common.globalization`. */

export interface FormatOptions {
  /** Sets the decimals of numbers that have no format code. */
  decimalFormatString?: string | null;
}

/** What a formatter answers for a value that it leaves to the default formatter. */
const DEFAULT_FORMATTED_VALUE = 'use_default_formatter';

/** Only an application's formatter knows these; without one the time axis writes its own text. */
const DECLINED_PATTERNS = new Set<unknown>([
  'Week',
  'WeekYear',
  'Quarter',
  'YearMonth',
  'YearQuarter',
  'YearMonthDay',
]);

const SIGNIFICANT_DIGITS = 8;

let localeId = 'en';
let formatsWithoutCode = false;

const XCFormat = {
  DEFAULT_FORMATTED_VALUE,
  DEFAULT_FORMAT_DATE_TIME: NumericFormatManager.DEFAULT_FORMAT_DATE_TIME,
  DEFAULT_FORMAT_TIME: NumericFormatManager.DEFAULT_FORMAT_TIME,
  DEFAULT_FORMAT_SHORT_DATE: NumericFormatManager.DEFAULT_FORMAT_SHORT_DATE,
  DEFAULT_FORMAT_LONG_DATE: NumericFormatManager.DEFAULT_FORMAT_LONG_DATE,
  DEFAULT_FORMAT_NUMBER: NumericFormatManager.DEFAULT_FORMAT_NUMBER,
  DEFAULT_FORMAT_BOOLEAN: NumericFormatManager.DEFAULT_FORMAT_BOOLEAN,

  /**
   * The text of a value, the marker `DEFAULT_FORMATTED_VALUE`, or the value itself where the code
   * cannot show it. Callers that format numbers pass a unit format type in the place of `utc`.
   */
  format<Value>(
    value: Value,
    code?: unknown,
    utc?: boolean | string | null,
    options?: FormatOptions | null,
  ): string | Value {
    if (formatsWithoutCode && (code === null || code === undefined)) {
      const decimals = options?.decimalFormatString || decimalsOfSmall(value);
      return formatToText(value, XCFormat.DEFAULT_FORMAT_NUMBER + (decimals ? `;${decimals}` : ''));
    }
    if (DECLINED_PATTERNS.has(code)) {
      return DEFAULT_FORMATTED_VALUE;
    }

    const text = formatToText(inTimeMode(value, !!utc && typeof utc !== 'string'), code);
    return typeof text === 'string' ? text : value;
  },

  /** Sets the locale, named as "en_US", where one is given; answers the present one. */
  locale(id?: string): string {
    if (id !== undefined) {
      localeId = id;
      NumericFormatManager.setPVL(id);
    }
    return localeId;
  },

  /** Whether values without a format code get the locale's number format. */
  useDefaultFormatter(flag?: boolean): boolean {
    formatsWithoutCode = flag ?? formatsWithoutCode;
    return formatsWithoutCode;
  },

  getDecimalSeparator(): string {
    return NumericFormatManager.getDecimalSeparator();
  },
};

/** The standard format has too few decimals for a number that the engine itself writes as "5e-7". */
function decimalsOfSmall(value: unknown): string | undefined {
  const [, exponent] = typeof value === 'number' ? String(value).split('e-') : [];
  return exponent && `0.${'#'.repeat(Math.min(Number(exponent) + SIGNIFICANT_DIGITS, 100))}`;
}

function formatToText<Value>(value: Value, code: unknown): string | Value {
  return NumericFormatManager.formatToText(value, code, true, undefined, typeof value === 'string');
}

/** A date in the form whose fields are those of the time mode. The caller's own is never changed. */
function inTimeMode(value: unknown, utc: boolean): unknown {
  if (value instanceof UniversalDate) {
    const date = new ZT5Date([value.getTime()], utc ? 'UTC' : Localization.getTimezone());
    return UniversalDate._wrap(date, value.getCalendarType());
  }
  return utc && value instanceof Date ? serialDays.fromTime(value.getTime()) : value;
}

export default XCFormat;
