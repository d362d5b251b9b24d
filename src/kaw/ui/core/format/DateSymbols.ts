import type { UniversalDate } from '../date/UniversalDate.ts';
import DateClockSymbols from './DateClockSymbols.ts';
import DateDaySymbols from './DateDaySymbols.ts';
import type { DateFormat } from './DateFormat.ts';
import type { ParsedPart, ParseState } from './DateParsing.ts';
import type { FieldLetter, FieldPart } from './DatePattern.ts';
import DateTextSymbol from './DateTextSymbol.ts';
import DateYearSymbols from './DateYearSymbols.ts';
import DateZoneSymbols from './DateZoneSymbols.ts';

/** How a field of a date pattern is written and read. */
export interface PatternSymbol<Part = FieldPart> {
  /**
   * The calendar date has the wall-clock fields of the time zone in its fields of universal time.
   */
  format(
    part: Part,
    date: UniversalDate,
    isUTC: boolean,
    format: DateFormat,
    timezone: string,
  ): string;

  /** Reads the beginning of the text; nothing when the date can do without the field. */
  parse(
    text: string,
    part: Part,
    format: DateFormat,
    state: ParseState,
    timezone: string,
  ): ParsedPart | undefined;

  /** Whether a run of so many letters is written in digits. */
  isNumeric?(digits: number): boolean;
}

export type FieldSymbols<Letter extends FieldLetter> = Readonly<Record<Letter, PatternSymbol>>;

/** The symbols by their letters; literal text has the empty one. */
const oSymbols: Readonly<Record<FieldLetter | '', PatternSymbol<unknown>>> = {
  '': DateTextSymbol,
  ...DateYearSymbols,
  ...DateDaySymbols,
  ...DateClockSymbols,
  ...DateZoneSymbols,
};

export default oSymbols;
