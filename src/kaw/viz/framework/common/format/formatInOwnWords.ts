import Formatting from '../../../../base/i18n/Formatting.ts';
import { NumberFormat } from '../../../../ui/core/format/NumberFormat.ts';

/** By which charts shorten thousands, millions, and so on. */
const LETTERS = ['K', 'M', 'B', 'T'];

let language = '';
let ownFormat: NumberFormat;
let leastMisread = Number.POSITIVE_INFINITY;

/**
 * The short form of a number in the words of a language whose readers take the letter of such a
 * number, or of a smaller one, for another: "1 Mrd." in German, where "1B" is a thousand times as
 * much, and "1 jt" in Indonesian, where "1M" is.
 */
function formatInOwnWords(value: number): string | undefined {
  const present = Formatting.getLanguageTag().toString();

  if (language !== present) {
    language = present;
    ownFormat = NumberFormat.getFloatInstance({ style: 'short', maxFractionDigits: 8 });
    leastMisread = findLeastMisread();
  }
  return Math.abs(value) >= leastMisread ? ownFormat.format(value) : undefined;
}

/** The first number whose letter begins the language's word for another one, but not for that. */
function findLeastMisread(): number {
  const powers = LETTERS.map((_letter, index) => 1e3 ** (index + 1));
  const initials = powers.map((power) => /\p{L}/u.exec(ownFormat.format(power))?.[0].toUpperCase());
  const isMisread = (letter: string, index: number) =>
    letter !== initials[index] && initials.includes(letter);

  return powers[LETTERS.findIndex(isMisread)] ?? Number.POSITIVE_INFINITY;
}

export default formatInOwnWords;
