/**
 * Takes CLDR date patterns apart: runs of a letter stand for fields, all else and what is quoted is
 * text.
 */

/** The letters that have a meaning, with the names of their fields. */
const fieldNames = {
  G: 'era',
  y: 'year',
  Y: 'weekYear',
  Q: 'quarter',
  q: 'quarterStandalone',
  M: 'month',
  L: 'monthStandalone',
  w: 'week',
  d: 'day',
  E: 'dayOfWeek',
  c: 'dayOfWeekStandalone',
  a: 'dayPeriod',
  B: 'flexibleDayPeriod',
  H: 'hour0_23',
  k: 'hour1_24',
  K: 'hour0_11',
  h: 'hour1_12',
  m: 'minute',
  s: 'second',
  S: 'fractionalSecond',
  z: 'timezoneGeneral',
  Z: 'timezoneRFC822',
  X: 'timezoneISO8601',
  V: 'timezoneID',
} as const;

export type FieldLetter = keyof typeof fieldNames;
export type FieldName = (typeof fieldNames)[FieldLetter];

export interface TextPart {
  type: 'text';
  value: string;
}

export interface FieldPart {
  type: FieldName;
  symbol: FieldLetter;
  /** The length of the run of letters. */
  digits: number;
  /**
   * The first field that the pattern has a second time: the second date of an interval begins here.
   */
  repeat?: true;
}

export type PatternPart = TextPart | FieldPart;

const PIECES = /'((?:[^']|'')*)(?:'|$)|([A-Za-z])|[^'A-Za-z]/g;
const cache = new Map<string, readonly PatternPart[]>();

const DatePattern = {
  fieldNames,

  /** The parts of a pattern. All callers share one list. */
  parse(pattern: string): readonly PatternPart[] {
    let parts = cache.get(pattern);
    if (!parts) {
      parts = readParts(pattern);
      cache.set(pattern, parts);
    }
    return parts;
  },

  /** The date fields of a pattern with nothing between them, with a long and with a short year. */
  withoutDelimiters(pattern: string): string[] {
    const letters = DatePattern.parse(pattern)
      .map((part) => (part.type === 'text' ? '' : part.symbol.repeat(part.digits)))
      .join('')
      .replace(/[^dMyG]/g, '')
      .replace(/d+/g, 'dd')
      .replace(/M+/g, 'MM');
    return letters ? ['yyyy', 'yy'].map((year) => letters.replace(/y+/g, year)) : [];
  },
};

function readParts(pattern: string): PatternPart[] {
  const parts: PatternPart[] = [];
  const seen = new Set<string>();
  let hasRepeat = false;

  for (const [piece, quoted] of pattern.matchAll(PIECES)) {
    const last = parts.at(-1);
    const type = fieldNames[piece as FieldLetter];
    if (!type) {
      // a pair of quotes is an apostrophe, in quoted text and outside
      const text = piece === "''" ? "'" : (quoted?.replaceAll("''", "'") ?? piece);
      if (last?.type === 'text') {
        last.value += text;
      } else if (text) {
        parts.push({ type: 'text', value: text });
      }
    } else if (last?.type === type) {
      last.digits++;
    } else {
      const part: FieldPart = { type, symbol: piece as FieldLetter, digits: 1 };
      if (!hasRepeat && seen.has(type)) {
        part.repeat = true;
        hasRepeat = true;
      }
      seen.add(type);
      parts.push(part);
    }
  }
  return parts;
}

export default DatePattern;
