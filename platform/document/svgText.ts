/*
 * Works out where SVG text stands and how long it is, without drawing it. The text nodes below an
 * element become pieces, white space is collapsed across them, and each piece that still has text
 * becomes a measured run. A pen position moves along with the runs and with the position
 * attributes, and each finished line is then shifted by its anchor. Every question lays the text
 * out anew, so no stored layout can go stale.
 */
import type { Font, TextSize } from '../TextSizes.ts';
import { fontOf, inheritedValue } from './fonts.ts';
import type { Box } from './matrix.ts';

type MeasureText = (text: string, font: Font) => TextSize;

/** A stretch of text in one font, with its start on the base line. */
interface Run extends TextSize {
  parent: Element;
  text: string;
  x: number;
  y: number;
}

/** Lays out SVG text: one line per piece that has a position of its own, white space collapsed. */
export class SvgText {
  private readonly measure: MeasureText;

  constructor(measure: MeasureText) {
    this.measure = measure;
  }

  boxes(element: Element): Box[] {
    // A `tspan` may begin where earlier text ended, so the layout has to start at the enclosing
    // `text` element. Only the runs inside the requested element are kept afterwards.
    let root = element;
    while (root.localName !== 'text' && root.parentElement) {
      root = root.parentElement;
    }
    return this.layOut(root)
      .filter(({ parent }) => element.contains(parent))
      .map(({ x, y, width, ascent, descent }) => {
        // A run's y is its base line and y grows downwards: y 100 with ascent 12 and descent 4
        // gives a box from 88 with height 16.
        return { x, y: y - ascent, width, height: ascent + descent };
      });
  }

  length(element: Element): number {
    return this.layOut(element).reduce((length, { width }) => length + width, 0);
  }

  substringLength(element: Element, start: number, count: number): number {
    let length = 0;
    let position = 0;
    for (const { parent, text } of this.layOut(element)) {
      // Start and count refer to the collapsed text of all runs together. For "Hello " and
      // "world", start 4 and count 4 take "o " from the first and "wo" from the second. The lower
      // limit of 0 matters because `slice` counts negative positions from the end.
      const part = text.slice(Math.max(start - position, 0), Math.max(start + count - position, 0));
      length += this.size(part, parent).width;
      position += text.length;
    }
    return length;
  }

  private size(text: string, parent: Element): TextSize {
    const size = this.measure(text, fontOf(parent));
    const spacing = Number.parseFloat(inheritedValue(parent, 'letter-spacing') ?? '') || 0;
    // Spacing follows every character, the last one included: 2 pixels on five characters add 10.
    return { ...size, width: size.width + spacing * text.length };
  }

  private layOut(root: Element): Run[] {
    const runs: Run[] = [];
    let [x, y] = [0, 0];
    let line: Run[] = [];

    const anchor = () => {
      const width = line.reduce((sum, run) => sum + run.width, 0);
      const side = line.length > 0 && inheritedValue(line[0].parent, 'text-anchor');
      const shift = side === 'middle' ? width / 2 : side === 'end' ? width : 0;
      for (const run of line) {
        run.x -= shift;
      }
      line = [];
    };

    for (const { parent, text, opens } of collapse(readPieces(root))) {
      for (const element of opens) {
        const own = (name: string) => readLength(element, name);
        // An absolute position starts a new line with an anchor of its own; `dx` and `dy` only
        // move the pen within the current one.
        if (own('x') !== undefined || own('y') !== undefined) {
          anchor();
        }
        x = (own('x') ?? x) + (own('dx') ?? 0);
        y = (own('y') ?? y) + (own('dy') ?? 0);
      }
      if (text) {
        const size = this.size(text, parent);
        // The shift goes into the run alone, so text that follows with another base line still
        // starts from the unshifted y.
        const run = { parent, text, x, y: y + baselineShift(parent, size), ...size };
        runs.push(run);
        line.push(run);
        x += run.width;
      }
    }
    anchor();
    return runs;
  }
}

/** How far the base line is below the point at which the text is placed. */
function baselineShift(element: Element, { ascent, descent }: TextSize): number {
  switch (inheritedValue(element, 'dominant-baseline')) {
    case 'middle':
      // half the height of small letters, which take about half of a font's size
      return (ascent + descent) / 4;
    case 'central':
      return (ascent - descent) / 2;
    case 'hanging':
      return ascent * 0.8;
    case 'text-before-edge':
    case 'text-top':
      return ascent;
    case 'text-after-edge':
    case 'text-bottom':
    case 'ideographic':
      return -descent;
    default:
      return 0;
  }
}

interface Piece {
  parent: Element;
  text: string;
  /** Elements that begin right before this text; they may move it. */
  opens: Element[];
}

function readPieces(root: Element): Piece[] {
  const pieces: Piece[] = [];
  let opens: Element[] = [];

  const visit = (element: Element): void => {
    if (element.localName === 'title' || element.localName === 'desc') {
      return;
    }
    opens.push(element);
    for (const node of element.childNodes) {
      if (node.nodeType === 1) {
        visit(node as Element);
      } else if (node.nodeType === 3) {
        pieces.push({ parent: element, text: node.nodeValue ?? '', opens });
        // The piece keeps the old array, so a new one is needed here. In a `text` whose `tspan`
        // holds the first characters, both elements open before that one piece.
        opens = [];
      }
    }
  };
  visit(root);
  return pieces;
}

/** One blank stands for a stretch of white space, and none for that at the start and the end. */
function collapse(pieces: Piece[]): Piece[] {
  let last: Piece | undefined;
  // Starting as if after a blank removes white space at the very beginning. The flag carries over
  // between pieces, so "a " and " b" become "a " and "b".
  let isAfterSpace = true;

  for (const piece of pieces) {
    if (isPreserved(piece.parent)) {
      isAfterSpace = false;
      // Preserved text ends the stretch: a blank right before it is no longer at the end and must
      // survive the final trim.
      last = undefined;
      continue;
    }
    piece.text = piece.text.replace(/\s+/g, ' ');
    if (isAfterSpace) {
      piece.text = piece.text.replace(/^ /, '');
    }
    if (piece.text) {
      isAfterSpace = piece.text.endsWith(' ');
      last = piece;
    }
  }
  if (last) {
    last.text = last.text.replace(/ $/, '');
  }
  // Pieces that became empty stay in the list, because the elements they open may still move the
  // pen.
  return pieces;
}

function isPreserved(element: Element): boolean {
  return (
    inheritedValue(element, 'xml:space') === 'preserve' ||
    /^(pre|break-spaces)/.test(inheritedValue(element, 'white-space') ?? '')
  );
}

function readLength(element: Element, name: string): number | undefined {
  const value = element.getAttribute(name);
  const number = Number.parseFloat(value ?? '');
  // Undefined keeps a missing attribute apart from 0, since x="0" does start a new line. With a
  // font size of 16, "2em" gives 32.
  if (Number.isNaN(number)) {
    return undefined;
  }
  return /em\s*$/.test(value!) ? number * fontOf(element).size : number;
}
