import type { LocaleData } from '../../LocaleData.ts';
import FormatUtils from '../FormatUtils.ts';
import currencyTexts from './currencyTexts.ts';
import decimalText from './decimalText.ts';
import numberPattern from './numberPattern.ts';
import type { NumberFormatOptions, NumberKind } from './options.ts';

/** Compact forms of numbers: "1.2K", "1,2 Mio." and how they are read back. */

export interface ShortenedFormat {
  /** The power of ten whose pattern is taken, written out. */
  key: string;
  formatString: string;
  /** The number's placeholder in the pattern, and its decimals. */
  valueSubString: string;
  decimals: number;
  /** What the value is divided by. */
  magnitude: number;
}

export type CompactPatternRequest = [
  kind: NumberKind | undefined,
  style: string,
  /** The power of ten, written out. */
  power: string,
  category: string,
  isCodeTrailing?: boolean,
  isIndian?: boolean,
  showsMeasure?: boolean,
  currencyText?: string,
];

export interface CompactNumber {
  /** The text without the scale word. */
  number: string;
  factor: number;
}

/** The powers of ten that can have a form of their own, written out. */
const powers = Array.from({ length: 15 }, (_, exponent) => `1${'0'.repeat(exponent)}`);

const compactForms = {
  /** The pattern of a power of ten with its quotes resolved, or nothing. */
  getCompactPattern(
    localeData: LocaleData,
    [kind, style, power, category, ...amount]: CompactPatternRequest,
  ): string | undefined {
    const pattern =
      kind === 'currency'
        ? getAmountPattern(localeData, style, power, category, ...amount)
        : localeData.getCompactDecimalPattern(style, power, category);

    return pattern?.replaceAll("'.'", '.');
  },

  isCompact({ style }: NumberFormatOptions): boolean {
    return style === 'short' || style === 'long';
  },

  /** The power of ten of the first digit, once a value is rounded to so many: 4 for 9996. */
  findExponent(value: number | string, { precision = 2 }: NumberFormatOptions): number {
    const [integer, fraction] = decimalText.split(decimalText.toPlain(value)!);
    const digits = integer + fraction;
    const isRoundedUp = /^9+$/.test(digits.slice(0, precision)) && digits[precision]! >= '5';

    return Math.min(isRoundedUp ? integer.length : integer.length - 1, powers.length - 1);
  },

  /** How values of a power of ten are shortened, or nothing where the locale writes them out. */
  getShortenedFormat(
    localeData: LocaleData,
    exponent: number,
    { type, style, trailingCurrencyCode, showMeasure }: NumberFormatOptions,
    isIndian: boolean,
  ): ShortenedFormat | undefined {
    const key = powers[exponent]!;
    const formatString = compactForms.getCompactPattern(localeData, [
      type,
      style!,
      key,
      'other',
      trailingCurrencyCode,
      isIndian,
      showMeasure,
    ]);
    const valueSubString = formatString && numberPattern.findPlaceholder(formatString);
    if (!valueSubString || formatString === '0') {
      return undefined;
    }
    const [integer, fraction] = decimalText.split(valueSubString);

    return {
      key,
      formatString,
      valueSubString,
      decimals: fraction.length,
      magnitude: 10 ** (exponent + 1 - integer.length),
    };
  },

  /**
   * Finds the scale word at the end or the start of a text without white space, and what it stands
   * for. The longest word wins, so "1Mrd" is no number with a "d" behind it.
   */
  findCompactFactor(
    text: string,
    localeData: LocaleData,
    isIndian = false,
  ): CompactNumber | undefined {
    const found =
      findShortest(text, localeData, ['long', 'short']) ??
      (isIndian ? findShortest(text, localeData, ['short-indian']) : undefined);

    return found?.number ? found : undefined;
  },

  /** Whether a scale word begins with the first of the letters and has the others in their order. */
  canShortenWord(letters: string, localeData: LocaleData): boolean {
    const inOrder = new RegExp(`^${[...letters].join('.*')}`, 'i');

    return getAffixes(localeData, 'long').some(({ affix }) => inOrder.test(affix));
  },
};

/** With a currency, whose letters stay apart from the number, or for the number alone. */
function getAmountPattern(
  localeData: LocaleData,
  style: string,
  power: string,
  category: string,
  isCodeTrailing = false,
  isIndian = false,
  showsMeasure = false,
  currencyText = '',
): string | undefined {
  const key = (isCodeTrailing ? 'kaw-short' : style) + (isIndian ? '-indian' : '');
  const find = (variant?: 'alphaNextToNumber' | 'noCurrency') =>
    localeData.getCompactCurrencyPattern(key, power, category, variant);

  if (!showsMeasure) {
    const decimalStyle = key.replace('kaw-', '');
    return find('noCurrency') ?? localeData.getCompactDecimalPattern(decimalStyle, power, category);
  }
  const pattern = find();

  return pattern && currencyTexts.isAlphaNextToNumber(pattern, currencyText)
    ? (find('alphaNextToNumber') ?? pattern)
    : pattern;
}

function findShortest(
  text: string,
  localeData: LocaleData,
  styles: string[],
): CompactNumber | undefined {
  let best: CompactNumber | undefined;
  // people type "mrd" for "Mrd."; a letter alone can mean something else
  const toLower = (part: string) => FormatUtils.toLowerCase(part, localeData.sCLDRLocaleId);

  for (const { affix, factor } of styles.flatMap((style) => getAffixes(localeData, style))) {
    const isAffix = (part: string) =>
      part === affix || (affix.length > 1 && toLower(part) === toLower(affix));
    const start = isAffix(text.slice(0, affix.length)) ? affix.length : 0;

    if (start > 0 || isAffix(text.slice(-affix.length))) {
      const number = start > 0 ? text.slice(start) : text.slice(0, -affix.length);

      if (!best || number.length < best.number.length) {
        best = { number, factor };
      }
    }
  }

  return best;
}

const affixes = new WeakMap<LocaleData, Record<string, { affix: string; factor: number }[]>>();

/** The scale words of a style without white space, in the order of their powers. */
function getAffixes(localeData: LocaleData, style: string): { affix: string; factor: number }[] {
  const known = affixes.get(localeData) ?? {};
  affixes.set(localeData, known);
  known[style] ??= powers.slice(1).flatMap((power) =>
    localeData.getPluralCategories().flatMap((category) => {
      const pattern = localeData.getCompactDecimalPattern(style, power, category);
      const text = FormatUtils.normalize(pattern ?? '', true).replaceAll("'.'", '.');
      const placeholder = numberPattern.findPlaceholder(text);
      const affix = placeholder && text.replace(placeholder, '');

      const factor = 10 ** (power.length - (placeholder?.length ?? 0));

      // people leave out the full stop of "Mio."
      return affix
        ? [affix, affix.replace(/\.$/, '')].map((typed) => ({ affix: typed, factor }))
        : [];
    }),
  );

  return known[style]!;
}

export default compactForms;
