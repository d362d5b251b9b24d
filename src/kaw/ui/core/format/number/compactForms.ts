import type { LocaleData } from '../../LocaleData.ts';
import FormatUtils from '../FormatUtils.ts';
import currencyTexts from './currencyTexts.ts';
import decimalText from './decimalText.ts';
import numberPattern from './numberPattern.ts';
import type { NumberFormatOptions, NumberKind } from './options.ts';
import rounding from './rounding.ts';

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

export interface CompactNumber {
  /** The text without the scale word. */
  number: string;
  factor: number;
}

const GREATEST_POWER = 14;

const compactForms = {
  isCompact({ style }: NumberFormatOptions): boolean {
    return style === 'short' || style === 'long';
  },

  /** The pattern of a power of ten with its quotes resolved, or nothing. */
  getPattern(
    localeData: LocaleData,
    kind: NumberKind | undefined,
    style: string,
    power: string,
    category: string,
    isCodeTrailing = false,
    isIndian = false,
    showsMeasure = false,
    currencyText = '',
  ): string | undefined {
    let pattern: string | undefined;

    if (kind !== 'currency') {
      pattern = localeData.getCompactDecimalPattern(style, power, category);
    } else {
      const key = (isCodeTrailing ? 'kaw-short' : style) + (isIndian ? '-indian' : '');

      if (showsMeasure) {
        pattern = localeData.getCompactCurrencyPattern(key, power, category);
        if (pattern && currencyTexts.isAlphaNextToNumber(pattern, currencyText)) {
          pattern =
            localeData.getCompactCurrencyPattern(key, power, category, 'alphaNextToNumber') ??
            pattern;
        }
      } else {
        pattern =
          localeData.getCompactCurrencyPattern(key, power, category, 'noCurrency') ??
          localeData.getCompactDecimalPattern(key.replace('kaw-', ''), power, category);
      }
    }

    return pattern?.replaceAll("'.'", '.');
  },

  /** How a value is shortened, or nothing where the locale writes it out. */
  getShortenedFormat(
    localeData: LocaleData,
    value: number | string,
    options: NumberFormatOptions,
    isIndian = false,
  ): ShortenedFormat | undefined {
    if (!compactForms.isCompact(options)) {
      return undefined;
    }
    const { type, style, trailingCurrencyCode, showMeasure } = options;
    const exponent = findExponent(value, options.precision ?? 2);
    const key = `1${'0'.repeat(exponent)}`;
    const formatString = compactForms.getPattern(
      localeData,
      type,
      style!,
      key,
      'other',
      trailingCurrencyCode,
      isIndian,
      showMeasure,
    );
    const valueSubString = formatString && numberPattern.findPlaceholder(formatString);
    if (!valueSubString || formatString === '0') {
      return undefined;
    }
    const [integer, fraction = ''] = valueSubString.split('.') as [string, string?];

    return {
      key,
      formatString,
      valueSubString,
      decimals: fraction.length,
      magnitude: 10 ** (exponent + 1 - integer.length),
    };
  },

  /**
   * Finds the scale word in a text and what it stands for. The longest word wins, so "1Mrd" is no
   * number with a "d" behind it.
   */
  findFactor(text: string, localeData: LocaleData, isIndian = false): CompactNumber | undefined {
    const found =
      findShortest(text, localeData, ['long', 'short']) ??
      (isIndian ? findShortest(text, localeData, ['short-indian']) : undefined);

    return found?.number ? found : undefined;
  },
};

/** The first power of ten that leaves one digit before the point, once the value is rounded. */
function findExponent(value: number | string, precision: number): number {
  const absolute = decimalText.toPlain(String(value)).replace('-', '');
  const integer = absolute.split('.')[0]!;
  // with a lower power there would be two digits or more
  const least = Math.min(integer.length - 1, GREATEST_POWER);
  const leading = rounding.roundValue(decimalText.shift(absolute, -least)!, precision - 1);

  return Number(leading) < 10 ? least : Math.min(least + 1, GREATEST_POWER);
}

function findShortest(
  text: string,
  localeData: LocaleData,
  styles: string[],
): CompactNumber | undefined {
  let best: CompactNumber | undefined;

  for (const { affix, factor } of styles.flatMap((style) => getAffixes(localeData, style))) {
    if (text.includes(affix)) {
      const number = text.replace(affix, '');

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
  known[style] ??= Array.from({ length: GREATEST_POWER }, (_, index) => index + 1).flatMap(
    (exponent) =>
      localeData.getPluralCategories().flatMap((category) => {
        const power = `1${'0'.repeat(exponent)}`;
        const pattern = localeData.getCompactDecimalPattern(style, power, category);
        const text = FormatUtils.normalize(pattern ?? '', true).replaceAll("'.'", '.');
        const placeholder = numberPattern.findPlaceholder(text);
        const affix = placeholder && text.replace(placeholder, '');

        return affix ? [{ affix, factor: 10 ** (exponent + 1 - placeholder.length) }] : [];
      }),
  );

  return known[style]!;
}

export default compactForms;
