import DateParsing from './DateParsing.ts';
import type { PatternPart, TextPart } from './DatePattern.ts';
import type { PatternSymbol } from './DateSymbols.ts';
import FormatUtils from './FormatUtils.ts';

/** Characters that people type for each other. */
const DASHES = '-~\u2010\u2011\u2012\u2013\u2014\ufe58\ufe63\uff0d\uff5e';
/** In a date of numbers people type one for the other. */
const DATE_SEPARATORS = './-';
const COMMAS = ',\u060c';
const DATE_FIELDS = new Set<string>(['day', 'month', 'year']);
/** People type a colon in the times of any language, and many "14.30", "14h30", "14 30" or "1430". */
const TIME_SEPARATOR = /^ ?(?::|[.h ]?(?=\d\d)) ?/i;
/** They leave out what the locale has between a date and its time, such as the "г." of Bulgarian years. */
const GAP = /^[ ,\u060c]+(?=\d)/;

/** Literal text between the fields of a date. */
const DateTextSymbol: PatternSymbol<TextPart> = {
  format: ({ value }) => value,

  parse(text, part, format, { formatArray, index }) {
    const next = formatArray[index + 1];
    const [isAfterDate, isBeforeDate] = [formatArray[index - 1], formatArray[index + 1]].map(
      (field) => field !== undefined && DATE_FIELDS.has(field.type),
    );
    const isInDate = isAfterDate && isBeforeDate;
    // between a date and a time a comma does as well
    const spaces = isAfterDate && !isBeforeDate ? ` ${COMMAS}` : ' ';
    let position = 0;
    for (const character of FormatUtils.normalize(part.value)) {
      if (character === ' ') {
        while (position < text.length && spaces.includes(text[position]!)) {
          position++;
        }
      } else if (
        isSame(character, text.slice(position, position + character.length)) ||
        (isInDate && canReplace(character, text[position], formatArray))
      ) {
        position += character.length;
      } else if (COMMAS.includes(character) && text[position] === ' ') {
        // and a space for a comma
      } else {
        const substitute = findSubstitute(text, next, isAfterDate);
        if (substitute !== undefined) {
          return { length: substitute.length };
        }
        // what follows must be there, and so must the way to it
        const isNeeded =
          next !== undefined && next.type !== 'text' && format.oRequiredParts.has(next.type);
        return { valid: DateParsing.checkValid('text', isNeeded, format) };
      }
    }
    return { length: position };
  },
};

/** What stands in the place of the whole text before a part of the time. */
function findSubstitute(
  text: string,
  next: PatternPart | undefined,
  isAfterDate: boolean,
): string | undefined {
  if (next?.type === 'minute' || next?.type === 'second') {
    return TIME_SEPARATOR.exec(text)?.[0];
  }
  return isAfterDate && next?.type.startsWith('hour') ? GAP.exec(text)?.[0] : undefined;
}

/** A full stop tells of days before months, whatever the locale: "5.6." is never the sixth of May. */
function canReplace(
  separator: string,
  typed: string | undefined,
  [first]: readonly PatternPart[],
): boolean {
  return (
    typed !== undefined &&
    (first?.type === 'day' ? DATE_SEPARATORS : './').includes(separator) &&
    DATE_SEPARATORS.includes(typed) &&
    !(typed === '.' && first?.type === 'month')
  );
}

function isSame(expected: string, actual: string): boolean {
  return (
    expected === actual ||
    (actual !== '' &&
      [DASHES, COMMAS].some((alike) => alike.includes(expected) && alike.includes(actual)))
  );
}

export default DateTextSymbol;
