import type { DateFormat } from './DateFormat.ts';
import type { ParsedPart, ParseState } from './DateParsing.ts';
import type { FieldLetter, PatternPart } from './DatePattern.ts';
import oSymbols from './DateSymbols.ts';

/** Reads a text by the parts of a pattern. */

/** What people write after a day or a month where the pattern has a space or a comma: "1er mars", "Dec. 5th, 2026". */
const ENDINGS: Partial<Record<PatternPart['type'], RegExp>> = {
  day: /^(?:er|st|nd|rd|th|[º°])(?!\p{L})/iu,
  month: /^\./,
};

export interface ParsedDate extends ParsedPart {
  valid: boolean;
  /** How many characters were read. */
  index: number;
  /** The letter of the last part that told a time zone or an offset. */
  lastTimezonePatternSymbol: FieldLetter | '';
  /** The place of the day in its week, from 1. */
  dayNumberOfWeek?: number;
}

const DateReader = {
  /** What the parts find in the text, one after the other, until one doesn't fit. */
  readParts(
    text: string,
    parts: readonly PatternPart[],
    isStrict: boolean,
    timezone: string,
    format: DateFormat,
  ): ParsedDate {
    const result: ParsedDate = { valid: true, index: 0, lastTimezonePatternSymbol: '' };
    const state: ParseState = {
      formatArray: parts,
      dateValue: result,
      strict: isStrict,
      index: 0,
      exactLength: false,
    };
    let isInterrupted = false;

    for (const [index, part] of parts.entries()) {
      state.index = index;
      state.exactLength =
        isNumeric(part) && (isNumeric(parts[index - 1]) || isNumeric(parts[index + 1]));

      // people type "5. 3. 2026" and "下午 8:30" where the locale writes no space
      if (part.type !== 'text' && !isNumeric(parts[index - 1])) {
        while (text[result.index] === ' ') {
          result.index++;
        }
      }

      const letter = part.type === 'text' ? '' : part.symbol;
      const found = oSymbols[letter].parse(text.slice(result.index), part, format, state, timezone);
      Object.assign(result, found);
      if (found?.tzDiff !== undefined || found?.timezone) {
        result.lastTimezonePatternSymbol = letter;
      }
      // a time can end before its seconds, but none of its numbers takes the place of another: "12::30" is no time
      if (isNumeric(part) && isInterrupted && found?.length) {
        result.valid = false;
      }
      if (!result.valid) {
        break;
      }
      isInterrupted ||= (part.type === 'text' || isNumeric(part)) && found?.length === undefined;
      result.index += found?.length ?? 0;

      const next = parts[index + 1];
      if (found?.length && next?.type === 'text' && /^[\s,]/.test(next.value)) {
        const ending = ENDINGS[part.type]?.exec(text.slice(result.index));
        result.index += ending?.[0].length ?? 0;
      }
    }
    return result;
  },

  /** Draws from the fields together what none of them tells alone. */
  complete(result: ParsedDate, format: DateFormat): ParsedDate {
    const { hour, minute = 0, flexDayPeriod, dayOfWeek, quarter, month, day } = result;

    if (hour !== undefined && hour < 12) {
      const isAfternoon = flexDayPeriod
        ? isInAfternoon(format, flexDayPeriod, hour, minute)
        : result.pm;
      if (isAfternoon) {
        result.hour = hour + 12;
      }
    }

    if (dayOfWeek !== undefined) {
      result.dayNumberOfWeek ??= format._adaptDayOfWeek(dayOfWeek);
    }

    if (quarter !== undefined && month === undefined && day === undefined) {
      result.month = quarter * 3;
      result.day = 1;
    }
    return result;
  },

  /** The characters that a text for a pattern may contain; empty when it may hold names. */
  getAllowedCharacters(parts: readonly PatternPart[]): string {
    const hasNames = parts.some((part) => part.type !== 'text' && !isNumeric(part));
    const characters = parts.flatMap((part) => [
      ...(part.type === 'text' ? part.value : '0123456789'),
    ]);
    return hasNames ? '' : [...new Set(characters)].join('');
  },
};

/**
 * Whether a time on a 12-hour clock is after noon, by the name of its time of day. People don't keep
 * to the hours of these names: in Chinese, half past eight is in the afternoon for some and in the
 * evening for others. The nearest time of that name decides, unless the name stands for "am" or "pm".
 */
function isInAfternoon(format: DateFormat, period: string, hour: number, minute: number): boolean {
  const isNamed = (time: number) =>
    haveSameName(
      format,
      period,
      format.oLocaleData.getFlexibleDayPeriodOfTime((time + 24) % 24, minute),
    );
  const marker = format.aDayPeriodsAbbrev.indexOf(format.oFlexibleDayPeriodsAbbrev[period]!);

  if (marker >= 0 && !isNamed(hour) && !isNamed(hour + 12)) {
    return marker === 1;
  }
  for (let distance = 0; distance < 12; distance++) {
    const [morning, afternoon] = [hour, hour + 12].map(
      (time) => isNamed(time + distance) || isNamed(time - distance),
    );
    if (morning || afternoon) {
      return Boolean(afternoon);
    }
  }
  return false;
}

/** Ukrainian has one name for noon and the afternoon, so that a text can mean either. */
function haveSameName(format: DateFormat, period: string, other: string): boolean {
  return [
    format.oFlexibleDayPeriodsWide,
    format.oFlexibleDayPeriodsAbbrev,
    format.oFlexibleDayPeriodsNarrow,
  ].some((names) => period in names && names[period] === names[other]);
}

function isNumeric(part: PatternPart | undefined): boolean {
  return (
    part !== undefined &&
    part.type !== 'text' &&
    (oSymbols[part.symbol].isNumeric?.(part.digits) ?? false)
  );
}

export default DateReader;
