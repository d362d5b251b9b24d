import type { CalendarData } from './LocaleFile.ts';
import patternTokens, { type PatternToken } from './patternTokens.ts';
import skeleton, { type Differences, type FieldGroup, type SkeletonField } from './skeleton.ts';

/** The letters that stand for the same thing, each with the one under which it is compared. */
const sameField: Record<string, string> = {
  L: 'M',
  q: 'Q',
  c: 'E',
  e: 'E',
  k: 'H',
  K: 'h',
  b: 'a',
};

/** CLDR's names of the fields that a pattern may lack. */
const appendNames: Partial<Record<FieldGroup, string>> = {
  Era: 'Era',
  Year: 'Year',
  Day: 'Day-Of-Week',
  Other: 'Timezone',
};

/** Finds the patterns of one calendar in one locale for skeletons. */
export class SkeletonPatterns {
  private readonly data: CalendarData;
  private readonly skeletons: Record<string, string>;
  private readonly hourSymbol: string;
  private readonly found = new Map<string, string>();

  constructor(data: CalendarData) {
    this.data = data;
    // the locale's own skeletons come first, and keep their patterns
    this.skeletons = { ...data.skeletons, ...skeletonsOfStyles(data), ...data.skeletons };
    this.hourSymbol = /[hHkK]/.exec(data.timePatterns!.short!)![0];
  }

  /** The pattern with exactly the fields of a skeleton, in their widths and the locale's order. */
  getPattern(text: string): string {
    return this.remember(text, () => this.findPattern(text));
  }

  /**
   * The pattern for two dates that differ in the given groups. Without a difference that the
   * skeleton shows, it is the pattern for one date.
   */
  getIntervalPattern(text: string, differences: Differences): string {
    const groups = skeleton.groups.filter((group) => differences[group]);
    return this.remember(`${text} ${groups}`, () => this.findPatternOfTwo(text, differences));
  }

  /** The pattern twice, joined in the locale's way. */
  combine(pattern: string): string {
    return patternTokens.join(patternTokens.quote(this.data.intervalFallback!), pattern, pattern);
  }

  /** A search goes through all patterns of the locale, and formats ask for the same few. */
  private remember(key: string, find: () => string): string {
    let pattern = this.found.get(key);
    if (pattern === undefined) {
      pattern = find();
      this.found.set(key, pattern);
    }
    return pattern;
  }

  private findPattern(text: string): string {
    const [dateFields, timeFields] = this.getFields(text);

    if (dateFields.length === 0 || timeFields.length === 0) {
      return this.getPartPattern([...dateFields, ...timeFields]);
    }
    return this.joinDateAndTime(
      dateFields,
      this.getPartPattern(dateFields),
      this.getPartPattern(timeFields),
    );
  }

  private findPatternOfTwo(text: string, differences: Differences): string {
    const [dateFields, timeFields] = this.getFields(text);
    const fields = [...dateFields, ...timeFields];
    const shown = new Set(fields.map(({ group }) => group));
    if (fields.some(({ symbol }) => 'hK'.includes(symbol))) {
      shown.add('DayPeriod');
    }
    const greatest = skeleton.groups.find((group) => differences[group] && shown.has(group));

    if (!greatest) {
      return this.getPattern(text);
    }
    if (dateFields.length > 0 && timeFields.length > 0) {
      const sameDate = !dateFields.some(({ group }) => differences[group]);
      const times = sameDate && this.findIntervalPattern(timeFields, greatest);

      return times
        ? this.joinDateAndTime(dateFields, this.getPartPattern(dateFields), times)
        : this.combine(this.getPattern(text));
    }
    return this.findIntervalPattern(fields, greatest) ?? this.combine(this.getPattern(text));
  }

  /** The fields of the date and those of the time of day, "j" being the locale's own hour. */
  private getFields(text: string): [date: SkeletonField[], time: SkeletonField[]] {
    const fields = skeleton
      .parse(text.replace(/j/g, this.hourSymbol))
      // "h" brings its day period along, "H" needs none
      .filter(({ symbol }, _, all) => symbol !== 'a' || !all.some(({ group }) => group === 'Hour'));

    return [
      fields.filter((field) => !skeleton.isTime(field)),
      fields.filter((field) => skeleton.isTime(field)),
    ];
  }

  private getPartPattern(fields: SkeletonField[]): string {
    const key = findClosest(Object.keys(this.skeletons), fields);
    const known = key ? skeleton.parse(key) : [];
    const missing = fields.filter((field) => !known.some((other) => isSameField(field, other)));
    const pattern = key ? withWidths(this.skeletons[key]!, known, fields) : '';

    return missing.reduce((result, field) => this.append(result, field), pattern);
  }

  private append(pattern: string, { symbol, digits, group }: SkeletonField): string {
    const field = symbol.repeat(digits);
    const template = this.data.appendItems?.[appendNames[group] ?? ''] ?? '{0} {1}';
    const others = symbol === 'w' ? withYearOfWeek(pattern) : pattern;

    return others ? patternTokens.join(template, others, field) : field;
  }

  private findIntervalPattern(fields: SkeletonField[], greatest: FieldGroup): string | undefined {
    const { intervals } = this.data;
    const key = findClosest(Object.keys(intervals!), fields);
    const known = key ? skeleton.parse(key) : [];
    if (!key || known.length < fields.length) {
      return undefined;
    }
    const letter = Object.keys(intervals![key]!).find(
      (symbol) => skeleton.groupOf(symbol) === greatest,
    );

    return letter && withWidths(intervals![key]![letter]!, known, fields);
  }

  private joinDateAndTime(dateFields: SkeletonField[], date: string, time: string): string {
    const month = dateFields.find(({ group }) => group === 'Month')?.digits ?? 0;
    const hasWeekday = dateFields.some(({ symbol }) => sameField[symbol] === 'E' || symbol === 'E');
    const style = month >= 4 ? (hasWeekday ? 'full' : 'long') : month === 3 ? 'medium' : 'short';

    return patternTokens.join(this.data.dateTimePatterns![style]!, time, date);
  }
}

/** The last days of December can be in week 1, which is one of the next year. */
function withYearOfWeek(pattern: string): string {
  const tokens = patternTokens.parse(pattern);
  const isYear = (token: PatternToken) => 'text' in token || token.letter === 'y';
  const toYearOfWeek = (token: PatternToken) =>
    'text' in token ? token : { ...token, letter: 'Y' };

  return tokens.every(isYear) ? patternTokens.toPattern(tokens.map(toYearOfWeek)) : pattern;
}

/** The locale's patterns for whole dates answer for their fields too: few others name the month. */
function skeletonsOfStyles({ datePatterns }: CalendarData): Record<string, string> {
  const patterns = [datePatterns!.full!, datePatterns!.long!];
  const fieldsOf = (pattern: string) =>
    patternTokens
      .parse(pattern)
      .map((token) => ('text' in token ? '' : token.letter.repeat(token.length)));
  return Object.fromEntries(patterns.map((pattern) => [fieldsOf(pattern).join(''), pattern]));
}

/**
 * Of the known skeletons that have no other fields than the ones wanted, the one that covers the
 * most of them, and of these the one whose widths are closest.
 */
function findClosest(skeletons: string[], wanted: SkeletonField[]): string | undefined {
  let closest: string | undefined;
  let leastDistance = Infinity;

  for (const text of skeletons) {
    const known = skeleton.parse(text);
    let distance = 1000 * (wanted.length - known.length);

    for (const field of known) {
      const match = wanted.find((other) => isSameField(field, other));
      distance += match ? distanceOf(field, match) : Infinity;
    }
    if (distance < leastDistance) {
      leastDistance = distance;
      closest = text;
    }
  }

  return closest;
}

function isSameField(a: SkeletonField, b: SkeletonField): boolean {
  return (sameField[a.symbol] ?? a.symbol) === (sameField[b.symbol] ?? b.symbol);
}

/** Another letter means another form of the name, as in a heading, which is worse than a width. */
function distanceOf(a: SkeletonField, b: SkeletonField): number {
  return (
    Math.abs(widthOf(a) - widthOf(b)) +
    (a.symbol === b.symbol ? 0 : 10) +
    (isText(a) === isText(b) ? 0 : 100)
  );
}

/** One to three letters of a weekday or an era are the same width. */
function widthOf({ symbol, digits }: SkeletonField): number {
  return /[GEabB]/.test(symbol) ? Math.max(digits, 3) : digits;
}

function isText({ symbol, digits }: SkeletonField): boolean {
  return /[GEabBz]/.test(symbol) || (/[MLQqce]/.test(symbol) && digits > 2);
}

/**
 * Gives the fields of a pattern the widths wanted, where these differ from those of its skeleton.
 * Numbers stay numbers: a locale may write the named month as "M月".
 */
function withWidths(pattern: string, known: SkeletonField[], wanted: SkeletonField[]): string {
  const adjust = (token: PatternToken): PatternToken => {
    if ('text' in token) {
      return token;
    }
    const own: SkeletonField = {
      symbol: token.letter,
      digits: token.length,
      group: skeleton.groupOf(token.letter),
    };
    const from = known.find((field) => isSameField(field, own));
    const to = wanted.find((field) => isSameField(field, own));
    const isAdjustable =
      from &&
      to &&
      !['Hour', 'Minute', 'Second'].includes(own.group) &&
      widthOf(from) !== widthOf(to) &&
      isText(own) === isText(to);

    return isAdjustable ? { ...token, length: to.digits } : token;
  };

  return patternTokens.toPattern(patternTokens.parse(pattern).map(adjust));
}

export default SkeletonPatterns;
