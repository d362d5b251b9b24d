import type { LocaleData } from '../../../ui/core/LocaleData.ts';
import patternTokens, { type PatternToken } from '../../../ui/core/localeData/patternTokens.ts';

/** Translates the patterns of the framework's locale data into format codes. */

const weekday = (length: number) => (length > 3 ? 'dddd' : 'ddd');

/** Pattern letter → the code for a run of it. */
const CODES = new Map<string, (length: number) => string>([
  ['y', (length) => (length === 2 ? 'yy' : 'yyyy')],
  ['M', (length) => 'M'.repeat(length)],
  ['L', (length) => 'M'.repeat(length)],
  ['d', (length) => 'd'.repeat(length)],
  ['E', weekday],
  ['c', weekday],
  ['G', () => 'G'],
  ['H', (length) => 'H'.repeat(length)],
  ['k', (length) => 'H'.repeat(length)],
  ['h', (length) => 'h'.repeat(length)],
  ['K', (length) => 'h'.repeat(length)],
  ['m', (length) => 'm'.repeat(length)],
  ['s', (length) => 's'.repeat(length)],
  ['a', () => 'am/pm'],
  ['B', () => 'am/pm'],
]);

const DATE_FIELDS = 'yMLd';
const TIME_FIELDS = 'HkhKms';

const localePatterns = {
  dateSeparator(data: LocaleData): string {
    return firstSeparator(data.getDatePattern('short'), DATE_FIELDS) ?? '/';
  },

  timeSeparator(data: LocaleData): string {
    return firstSeparator(data.getTimePattern('medium'), TIME_FIELDS) ?? ':';
  },

  shortDate(data: LocaleData): string {
    return toDateCode(
      data.getDatePattern('short'),
      DATE_FIELDS,
      localePatterns.dateSeparator(data),
    );
  },

  longDate(data: LocaleData): string {
    return toDateCode(data.getDatePattern('full'), '', '');
  },

  /** For the fields of a skeleton, in the order of the language. */
  ofFields:
    (skeleton: string) =>
    (data: LocaleData): string =>
      toDateCode(data.getCustomDateTimePattern(skeleton), '', ''),

  time(data: LocaleData): string {
    return toDateCode(
      data.getTimePattern('medium'),
      TIME_FIELDS,
      localePatterns.timeSeparator(data),
    );
  },

  dateTime(data: LocaleData): string {
    const pattern = data.getCombinedDateTimePattern('medium', 'medium');
    return toDateCode(pattern, TIME_FIELDS, localePatterns.timeSeparator(data));
  },

  /** Both kinds of pattern write numbers alike, with "," and "." and "¤" for the locale's symbols. */
  currency(data: LocaleData): string {
    // a section for negative numbers shows its own minus sign in both
    return data.getCurrencyPattern('standard') ?? '';
  },
};

function firstSeparator(pattern: string, fields: string): string | undefined {
  const tokens = patternTokens.parse(pattern);
  const token = tokens.find((_, index) => standsBetween(tokens, index, fields));
  return token && 'text' in token ? token.text : undefined;
}

/** All text is quoted but the separator between the fields, which is to follow customising. */
function toDateCode(pattern: string, fields: string, separator: string): string {
  const tokens = patternTokens.parse(pattern);
  return tokens
    .map((token, index) => {
      if ('letter' in token) {
        return CODES.get(token.letter)?.(token.length) ?? '';
      }
      const isSeparator = token.text === separator && standsBetween(tokens, index, fields);
      return isSeparator ? separator : `"${token.text.replaceAll('"', '"\\""')}"`;
    })
    .join('');
}

function standsBetween(tokens: readonly PatternToken[], index: number, fields: string): boolean {
  return [tokens[index - 1], tokens[index + 1]].every(
    (token) => token && 'letter' in token && fields.includes(token.letter),
  );
}

export default localePatterns;
