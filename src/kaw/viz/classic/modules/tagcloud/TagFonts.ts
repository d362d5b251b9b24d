import type { Size } from '../../../../ui/dom/Geometry.ts';
import TextUtils from '../../util/TextUtils.ts';
import type { TextDirection } from './tagLayout.ts';
import type { Tag } from './types.ts';

export interface TagStyle {
  mode: 'Row' | 'Column' | 'Wordle';
  textDirection: TextDirection;
  numOfTruncation: number;
  font: string;
}

/** How much of the plot the words are to fill. */
const DENSITY = 1.25;
/** The length of a word is taken from so many of the first. */
const AVERAGED = 20;
/** By the number of words, the share of the shorter side that the largest may have. */
const SHARES: [most: number, share: number][] = [
  [1, 0.8],
  [2, 0.58],
  [7, 0.28],
  [Number.POSITIVE_INFINITY, 0.16],
];
const SMALL_PLOT = 200;
/** A longer first word needs room for its beginning only. */
const LONGEST_WHOLE = 12;
const BEGINNING = 8;
/** The smallest words in comparison with the largest. */
const RATIO = 0.25;

/** Finds the font sizes of the words of a plot. */
export class TagFonts {
  /** Between these lie the sizes of all words, in pixels. */
  largest = -1;
  smallest = -1;
  /** The largest is not smaller than that. Once a plot has been small, it stays so. */
  private _least = 20;

  /** The words come with the heaviest first. */
  fit(tags: readonly Tag[], { width, height }: Size, style: TagStyle): void {
    if (tags.length === 0) {
      return;
    }
    const shorter = Math.min(width, height);
    const [, share] = SHARES.find(([most]) => tags.length <= most)!;

    if (shorter < SMALL_PLOT) {
      this._least = shorter / 10;
    }
    this.largest = Math.max(
      Math.min(
        DENSITY * spreadOf(tags) * Math.sqrt((width * height) / (lengthOf(tags) * tags.length)),
        shorter * share,
      ),
      this._least,
    );
    if (this.largest > this._least) {
      this._fitFirst(tags[0], { width, height }, style);
    }
    this.smallest = this.largest * RATIO;
  }

  /** The size grows with the weight. */
  assign(tags: readonly Tag[], lightest: number, heaviest: number): void {
    const shift = lightest === 0 ? 1 : 0;
    const span = heaviest - lightest;
    const grown = this.largest - this.smallest;
    // a word without weight is a step smaller than the smallest, if that can still be seen
    const base = this.smallest - (grown / span) * shift;
    const start = Math.round(base) < 1 ? this.smallest : base;

    for (const tag of tags) {
      const weight = tag.wordSize.val;
      tag.fontSize =
        weight === null
          ? null
          : span === 0
            ? this.largest
            : Math.round(start + ((weight - lightest) * grown) / span);
    }
  }

  /** Makes the fonts smaller until the first word has room. */
  private _fitFirst({ originalWord }: Tag, { width, height }: Size, style: TagStyle): void {
    const { mode, textDirection, numOfTruncation, font } = style;
    const isWhole = numOfTruncation === 0 || originalWord.length <= LONGEST_WHOLE;
    const probe = isWhole ? `${originalWord}i` : `${originalWord.slice(0, BEGINNING)}...`;
    const lengths = { Mixed: Math.max(width, height), Vertical: height, Horizontal: width };
    const length = mode === 'Wordle' ? lengths[textDirection] : width;
    const fits = (size: number) =>
      TextUtils.fastMeasure(probe, `${size}px`, 'normal', font).width <= length;

    if (!fits(this.largest)) {
      this.largest = largestFitting(Math.floor(this._least), Math.ceil(this.largest), fits);
    }
  }
}

/** The largest whole number that fits, or the lowest. */
function largestFitting(low: number, high: number, fits: (size: number) => boolean): number {
  let [from, to] = [low, high];

  while (from < to) {
    const middle = Math.ceil((from + to) / 2);
    if (fits(middle)) {
      from = middle;
    } else {
      to = middle - 1;
    }
  }
  return from;
}

/** How much smaller than the heaviest words the others are, from a half to one. */
function spreadOf(tags: readonly Tag[]): number {
  const [first, middle, last] = [0, Math.ceil((tags.length - 1) / 2), tags.length - 1].map(
    (index) => tags[index].wordSize.val ?? 0,
  );

  if (first === last) {
    return 0.5;
  }
  return middle === last ? 1 : Math.min((first - last) / (2 * (middle - last)), 1);
}

/** The average number of letters. */
function lengthOf(tags: readonly Tag[]): number {
  const some = tags.slice(0, AVERAGED);
  return some.reduce((sum, { originalWord }) => sum + originalWord.length, 0) / some.length;
}

export default TagFonts;
