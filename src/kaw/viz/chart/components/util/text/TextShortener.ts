import type { TextRuler } from './TextRuler.ts';

export interface EllipsisOptions {
  /** The postfix and the dots go in front of the text. */
  reverseDots?: boolean;
  /** One more character is given up, since spaced letters measure less reliably. */
  hasLetterSpacing?: boolean;
  /** Leave nothing in place of a beginning that may stand for anything, such as "2..." for a year. */
  dropsStumps?: boolean;
  /** Answer the text together with its length. */
  needRealLength?: boolean;
}

export interface ShortenedText {
  text: string;
  realLength: number;
}

export interface Fitted extends ShortenedText {
  /** The whole text, where dots stand for a part of it. */
  title?: string;
}

const dots = '...';
/** Of a text that is not to be a stump, in widths of the dots: some three letters. */
const SHORTEST_START = 2;
const nothing: Fitted = { text: '', realLength: 0 };

/** Fits texts into a length by cutting them between code points and adding dots. */
export class TextShortener {
  private readonly _ruler: TextRuler;
  private readonly _dotsWidths = new Map<string, number>();

  constructor(ruler: TextRuler) {
    this._ruler = ruler;
  }

  /** The postfix is never cut. Where not one character fits beside the dots, nothing is left. */
  fit(text: string, postfix: string, max: number, css: string, options: EllipsisOptions): Fitted {
    if (!text || !(max > 0)) {
      return nothing;
    }
    const whole = text + postfix;
    const dotsWidth = this._dotsWidth(css);
    // what has no room for a character beside the dots is not even measured
    if (whole.length > 3 && max < (dotsWidth * 4) / 3) {
      return nothing;
    }
    const wholeLength = this._ruler.length(whole, css);
    if (wholeLength <= max) {
      return { text: whole, realLength: wholeLength };
    }

    const space = max - dotsWidth;
    if (space <= 0) {
      return nothing;
    }

    const characters = [...text];
    const first = (count: number) => characters.slice(0, count).join('');
    const guess = Math.ceil((space / wholeLength) * [...whole].length) - [...postfix].length;
    const lengthOf = (count: number) => this._ruler.length(first(count) + postfix, css);
    const { count, length } = longestFitting(lengthOf, space, guess, characters.length - 1);

    const kept = options.hasLetterSpacing ? first(count).replace(/.? *$/su, '') : first(count);
    if (!kept || (options.dropsStumps && length < SHORTEST_START * dotsWidth)) {
      return nothing;
    }
    const shown = options.reverseDots ? postfix + dots + kept : kept + dots + postfix;
    return { text: shown, realLength: length + dotsWidth, title: whole };
  }

  clear(): void {
    this._dotsWidths.clear();
  }

  private _dotsWidth(css: string): number {
    let width = this._dotsWidths.get(css);
    if (width === undefined) {
      width = this._ruler.length(dots, css);
      this._dotsWidths.set(css, width);
    }
    return width;
  }
}

/**
 * Walks from the guess, which is seldom off by more than a character or two, in ever longer steps, and halves what is
 * left once it has come past the end: many characters may have no width.
 */
function longestFitting(
  lengthOf: (count: number) => number,
  space: number,
  guess: number,
  most: number,
): { count: number; length: number } {
  // what is known to fit, with its length, and what is not
  let [count, length, tooMany] = [0, 0, most + 1];
  let next = Math.min(Math.max(guess, 1), most);

  for (let step = 1; tooMany - count > 1; step *= 2) {
    const measured = lengthOf(next);
    if (measured <= space) {
      [count, length] = [next, measured];
    } else {
      tooMany = next;
    }
    if (tooMany > most) {
      next = Math.min(count + step, most);
    } else {
      next = count === 0 ? Math.max(tooMany - step, 1) : (count + tooMany) >> 1;
    }
  }
  return { count, length };
}

export default TextShortener;
