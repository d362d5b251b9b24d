/** Values as they stand in the URLs of OData V2, and back. */

import { DateFormat } from '../../core/format/DateFormat.ts';
import type { ModelData } from '../Model.ts';

/** Milliseconds since midnight. */
export interface EdmTime {
  /**
   * Written by `parse` only; `format` recognises a time by its member `ms` and does not look at
   * this mark.
   */
  __edmType?: string;
  ms: number;
}

type Style = 'dateTime' | 'dateTimeMs' | 'offset' | 'offsetMs' | 'time';

/**
 * `format` appends the letter to a matching number, and `parse` cuts it off again. The keys also
 * feed `WHOLE`, so a type added here is checked as a number too.
 */
const SUFFIXES: Record<string, string> = {
  'Edm.Decimal': 'm',
  'Edm.Int64': 'l',
  'Edm.Double': 'd',
  'Edm.Float': 'f',
  'Edm.Single': 'f',
};

/** A whole literal of these types; any other text could go on with an expression of its own. */
const NUMBER = /^[-+]?(?:\d+(?:\.\d*)?(?:e[-+]?\d+)?|\.\d+(?:e[-+]?\d+)?|INF|NaN)$/i;
const WHOLE: Record<string, RegExp> = {
  ...Object.fromEntries([...Object.keys(SUFFIXES)].map((type) => [type, NUMBER])),
  'Edm.Byte': NUMBER,
  'Edm.SByte': NUMBER,
  'Edm.Int16': NUMBER,
  'Edm.Int32': NUMBER,
  'Edm.Boolean': /^(?:true|false|[01])$/i,
};

/**
 * Each part may be absent, so "time'PT5M'" matches with hours and seconds undefined.
 */
const TIME = /^time'PT(?:(\d+)H)?(?:(\d+)M)?(?:(\d+(?:\.\d+)?)S)?'$/;

let formats: Record<Style, DateFormat> | undefined;

/**
 * The methods call each other through this name and not through `this`, because `ODataUtils` takes
 * them over as its own members.
 */
const edmLiterals = {
  format(
    value: ModelData,
    type?: string,
    isCaseSensitive = true,
    fractionalSeconds?: string,
  ): string {
    // Comes before the types, so that a missing value is the bare word and gets neither quotes nor
    // a suffix.
    if (value === null || value === undefined) {
      return 'null';
    }

    switch (type) {
      case 'Edm.String':
        // The upper case is one half of a comparison without case; `filterExpression.writeOne`
        // puts "toupper" around the path as the other half.
        return edmLiterals.quote(isCaseSensitive ? value : String(value).toUpperCase());
      case 'Edm.Time':
        return typeof value === 'object' && 'ms' in value
          ? getFormats().time.format(new Date(value.ms))
          : `time${edmLiterals.quote(value)}`;
      case 'Edm.DateTime':
        return formatDate(value, 'dateTime', "'", fractionalSeconds);
      case 'Edm.DateTimeOffset':
        return formatDate(value, 'offset', "Z'", fractionalSeconds);
      case 'Edm.Guid':
        return `guid${edmLiterals.quote(value)}`;
      case 'Edm.Binary':
        return `binary${edmLiterals.quote(value)}`;
    }

    const text = String(value);
    // `Object.hasOwn` keeps a type named like an inherited member, say "constructor", from being
    // found. A type without a pattern leaves the text as it is.
    if (!type || !Object.hasOwn(WHOLE, type)) {
      return text;
    }
    // For "Edm.Decimal", 12.5 becomes "12.5m", while "1 or 2" does not match as a whole and
    // becomes one quoted text.
    return WHOLE[type].test(text) ? text + (SUFFIXES[type] ?? '') : edmLiterals.quote(text);
  },

  parse(literal: string): string | number | boolean | Date | EdmTime | null {
    // The quote behind the name tells "datetime" from "datetimeoffset", which begins with the same
    // letters.
    const style = /^(time|datetime|datetimeoffset)'/.exec(literal)?.[1];
    const inner = /^(?:guid|binary)?'(.*)'$/s.exec(literal)?.[1];

    if (style === 'time') {
      return { __edmType: 'Edm.Time', ms: parseTime(literal) };
    }
    if (style) {
      const base = style === 'datetime' ? 'dateTime' : 'offset';
      return parseDate(literal, literal.includes('.') ? `${base}Ms` : base);
    }
    if (inner !== undefined) {
      return inner.replaceAll("''", "'");
    }
    // Has to stand before the test for suffixes: "null" ends in "l" and would come back as "nul".
    if (literal === 'null') {
      return null;
    }
    if (/[mldf]$/i.test(literal)) {
      return literal.slice(0, -1);
    }
    if (/^[-\d]/.test(literal)) {
      return Number.parseInt(literal, 10);
    }
    if (literal === 'true' || literal === 'false') {
      return literal === 'true';
    }
    throw new Error(`Cannot parse value '${literal}', no Edm type found`);
  },

  // Doubles the quotes inside, so that the value cannot end its literal early: O'Neil becomes
  // 'O''Neil'. `parse` undoes this.
  quote(value: unknown): string {
    return `'${String(value).replaceAll("'", "''")}'`;
  },
};
export default edmLiterals;

/** @param end What follows the seconds. Digits that a date cannot hold are put before it. */
function formatDate(
  value: ModelData,
  style: 'dateTime' | 'offset',
  end: string,
  fractionalSeconds: string | undefined,
): string {
  const date = value instanceof Date ? value : new Date(value);
  // A value that gives no date becomes a plain quoted text, without the word "datetime" before it.
  if (Number.isNaN(date.getTime())) {
    return edmLiterals.quote(value);
  }
  const hasFraction = date.getMilliseconds() > 0;
  const literal = getFormats()[hasFraction ? (`${style}Ms` as const) : style].format(date);
  // `fractionalSeconds` continues the three digits of the milliseconds. With "4567", a date with
  // 123 ms ends in ".1234567"; one without milliseconds has no fraction yet and needs ".000"
  // first, giving ".0004567".
  const digits = fractionalSeconds && (hasFraction ? '' : '.000') + fractionalSeconds;

  return digits ? literal.slice(0, -end.length) + digits + end : literal;
}

/** Some services leave out the parts that are zero. */
function parseTime(literal: string): number {
  const parts = TIME.exec(literal);
  if (!parts) {
    throw new Error(`Cannot parse value '${literal}', it is no time`);
  }
  const [hours, minutes, seconds] = parts.slice(1).map((part) => Number(part ?? 0));
  // "time'PT1H30M'" gives 90 minutes, so 5400000. Rounding is needed as a fraction of a second
  // times 1000 may miss the whole number slightly.
  return Math.round(((hours * 60 + minutes) * 60 + seconds) * 1000);
}

/**
 * Further digits are cut off, not rounded: ".1239" is read as ".123". `style` must fit the
 * literal, with a fraction or without, which `parse` decides by the dot.
 */
function parseDate(literal: string, style: Style): Date {
  // a date cannot hold more digits
  const date = getFormats()[style].parse(literal.replace(/(\.\d{3})\d+/, '$1'));
  if (!(date instanceof Date)) {
    throw new Error(`Cannot parse value '${literal}', it is no date`);
  }
  return date;
}

/**
 * Builds all five formats at the first call and shares them afterwards. UTC and the Gregorian
 * calendar keep the literals independent of the time zone and calendar of the user.
 */
function getFormats(): Record<Style, DateFormat> {
  const options = { UTC: true, calendarType: 'Gregorian' } as const;
  const dateOf = (pattern: string) => DateFormat.getDateInstance({ ...options, pattern });

  formats ??= {
    dateTime: dateOf("'datetime'''yyyy-MM-dd'T'HH:mm:ss''"),
    dateTimeMs: dateOf("'datetime'''yyyy-MM-dd'T'HH:mm:ss.SSS''"),
    offset: dateOf("'datetimeoffset'''yyyy-MM-dd'T'HH:mm:ss'Z'''"),
    offsetMs: dateOf("'datetimeoffset'''yyyy-MM-dd'T'HH:mm:ss.SSS'Z'''"),
    time: DateFormat.getTimeInstance({ ...options, pattern: "'time''PT'HH'H'mm'M'ss'S'''" }),
  };
  return formats;
}
