/**
 * Number patterns of the locale data, as "#,##0.00 ¤": "0" is a mandatory and "#" an optional digit,
 * "," a grouping position; a ";" begins the pattern for negative numbers.
 */

export interface PatternDigits {
  minIntegerDigits: number;
  minFractionDigits: number;
  maxFractionDigits: number;
  groupingEnabled: boolean;
  groupingSize: number;
  /** The group next to the decimal separator; 0 means that it is as long as the others. */
  groupingBaseSize: number;
}

/** From the first to the last digit: what follows may have a point of its own ("0 Mio."). */
const NUMBER_PART = /[#0](?:[#0,.]*[#0])?/;

const numberPattern = {
  parse(pattern: string): PatternDigits {
    const [integer, fraction = ''] = pattern.split(';')[0]!.split('.') as [string, string?];
    const groups = integer.replace(/[^#0,]/g, '').split(',');
    const isGrouped = groups.length > 1;
    const last = isGrouped ? groups.at(-1)!.length : 0;
    const hasBase = groups.length > 2;

    return {
      minIntegerDigits: count(integer, /0/g),
      minFractionDigits: count(fraction, /0/g),
      maxFractionDigits: count(fraction, /[0#]/g),
      groupingEnabled: isGrouped,
      groupingSize: hasBase ? groups.at(-2)!.length : last,
      groupingBaseSize: hasBase ? last : 0,
    };
  },

  /** The pattern with a text in the place of its number. */
  insertNumber(pattern: string, number: string): string {
    const match = NUMBER_PART.exec(pattern);
    if (!match) {
      return pattern;
    }
    const end = match.index + match[0].length;

    return pattern.slice(0, match.index) + number + pattern.slice(end);
  },

  /** The pattern with a blank where the currency and the number touch. */
  separateCurrency(pattern: string): string {
    return pattern.replace(/¤(?=[#0])/g, '¤\u00a0').replace(/([#0])¤/g, '$1\u00a0¤');
  },

  /** The run of "0", with a "." inside where the pattern has one, that stands for the number. */
  findPlaceholder(compactPattern: string): string | undefined {
    return /0+(?:\.0+)?/.exec(compactPattern)?.[0];
  },
};

function count(text: string, what: RegExp): number {
  return text.match(what)?.length ?? 0;
}

export default numberPattern;
