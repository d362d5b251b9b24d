import { PluralRules } from '../../localeData/PluralRules.ts';
import FormatUtils from '../FormatUtils.ts';

/** Texts with a unit of measure, such as "5 kg": writes them, and finds unit and number in them. */

/** Unit code → pattern key ("unitPattern-count-one") → pattern with "{0}" for the number. */
export type UnitPatterns = Record<string, Record<string, string>>;

export interface UnitMatch {
  numberValue?: string;
  /** More than one code: the text is ambiguous. */
  cldrCode: string[];
}

const unitTexts = {
  /** A unit without patterns of its own stands behind the number as it is. */
  compose(
    patterns: UnitPatterns[string] | undefined,
    number: string,
    unit: string,
    category: string,
  ): string {
    const other = patterns?.['unitPattern-count-other'];
    const own = patterns?.[`unitPattern-count-${category}`] ?? other;
    // a form that means its number by itself can show neither a sign nor a fraction
    const pattern = own?.includes('{0}') || /^\d+$/.test(number) ? own : other;

    return pattern?.replace('{0}', () => number) ?? (unit ? `${number}\u00a0${unit}` : number);
  },

  findUnitAndNumber(
    patterns: UnitPatterns,
    text: string,
    showNumber: boolean,
    language: string,
  ): UnitMatch {
    const lowerCased = FormatUtils.toLowerCase(text, language);
    let best: Match | undefined;
    let codes: string[] = [];

    for (const unitText of prepare(patterns, language)) {
      const match =
        showNumber && unitText.after !== undefined
          ? matchNumber(unitText, text, lowerCased)
          : matchFixed(unitText, text, lowerCased, showNumber);

      if (match && showNumber && match.isExact && unitText.after === undefined) {
        return { numberValue: match.number, cldrCode: [unitText.code] };
      }
      const order = match && best ? compare(match, best) : -1;

      if (match && order < 0) {
        best = match;
        codes = [unitText.code];
      } else if (match && order === 0 && !codes.includes(unitText.code)) {
        codes.push(unitText.code);
      }
    }
    const isUnclear = codes.length > 1 && !best?.isExact;

    return { numberValue: isUnclear ? undefined : best?.number, cldrCode: codes };
  },
};

/** One pattern of a unit, normalised; without a place for the number it has no `after`. */
interface UnitText {
  code: string;
  /** The number that the plural form stands for. */
  formNumber?: string;
  before: string;
  after?: string;
  lowerBefore: string;
  lowerAfter: string;
  /** Without the full stop that people leave out. */
  isShortened: boolean;
}

interface Match {
  number?: string;
  isExact: boolean;
}

/** In the other case it is another unit: "h" are hours, and "H" henries. Only litres have both. */
const LETTER_ALONE = /^(?!l$)\p{L}$/iu;

const preparedTexts = new WeakMap<UnitPatterns, Map<string, UnitText[]>>();

function prepare(patterns: UnitPatterns, language: string): UnitText[] {
  const known = preparedTexts.get(patterns) ?? new Map<string, UnitText[]>();
  preparedTexts.set(patterns, known);

  let texts = known.get(language);
  if (!texts) {
    texts = Object.entries(patterns).flatMap(([code, unit]) =>
      Object.entries(unit)
        // Dutch writes the force of a wind as a bare number, but no other number is one
        .filter(([key, pattern]) => key.startsWith('unitPattern') && pattern !== '{0}')
        .flatMap(([key, pattern]) =>
          pattern.endsWith('.')
            ? [[key, pattern] as const, [key, pattern.slice(0, -1), true] as const]
            : [[key, pattern] as const],
        )
        .map(([key, pattern, isShortened = false]): UnitText => {
          const [before, after] = FormatUtils.normalize(pattern).split('{0}') as [string, string?];
          const lowerBefore = FormatUtils.toLowerCase(before, language);
          const lowerAfter = FormatUtils.toLowerCase(after ?? '', language);
          const implied = PluralRules.impliedNumbers[key.split('-').at(-1)!];
          const formNumber = implied === undefined ? undefined : String(implied);

          return { code, formNumber, before, after, lowerBefore, lowerAfter, isShortened };
        }),
    );
    known.set(language, texts);
  }
  return texts;
}

function matchNumber(unitText: UnitText, text: string, lowerCased: string): Match | undefined {
  const { before, after = '', lowerBefore, lowerAfter } = unitText;
  // digits belong to the number: in Chinese, two decades are written as "20 年", which are 20 years
  if (/^\d/.test(after)) {
    return undefined;
  }
  const number = text.slice(before.length, text.length - after.length);
  const isExact = !unitText.isShortened && text.startsWith(before) && text.endsWith(after);
  const isOtherUnit = LETTER_ALONE.test((before + after).trim());
  const matches =
    isExact ||
    (!isOtherUnit && lowerCased.startsWith(lowerBefore) && lowerCased.endsWith(lowerAfter));

  return matches && number && text.length > before.length + after.length
    ? { number, isExact }
    : undefined;
}

function matchFixed(
  unitText: UnitText,
  text: string,
  lowerCased: string,
  showNumber: boolean,
): Match | undefined {
  const { before, after = '', lowerBefore, lowerAfter, formNumber } = unitText;
  const isExact = text === (before + after).trim();

  return isExact || lowerCased === (lowerBefore + lowerAfter).trim()
    ? { number: showNumber ? formNumber : undefined, isExact }
    : undefined;
}

/** Shorter numbers come first, as their pattern explains more of the text; then exact matches. */
function compare(a: Match, b: Match): number {
  return (a.number?.length ?? 0) - (b.number?.length ?? 0) || Number(b.isExact) - Number(a.isExact);
}

export default unitTexts;
