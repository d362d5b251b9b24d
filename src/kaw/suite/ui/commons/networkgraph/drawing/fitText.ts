/** Writes a text into an SVG text element of the document, and shortens it until it fits. */
import Geometry from '../../../../../ui/dom/Geometry.ts';

export interface FittedText {
  text?: string | null | undefined;
  /** An attribute "maxwidth" of the element goes first. Without any, the text stays whole. */
  width?: number | undefined;
  /** With false, a shortened text doesn't say so by "...". */
  dots?: boolean | undefined;
  /** Stays behind a shortened text. */
  suffix?: string | undefined;
  /** With false, the text stays whole. */
  trim?: boolean | undefined;
  /** Centres a text that fits in `centerWidth`, or else in the width. */
  hCenter?: boolean | undefined;
  centerWidth?: number | undefined;
}

/** Answers whether the text had to be shortened. */
function fitText(element: SVGTextElement, options: FittedText): boolean {
  const { dots = true, suffix = '', trim = true, hCenter = false } = options;
  const text = options.text ?? '';
  const limit = Number.parseInt(element.getAttribute('maxwidth') ?? '', 10) || options.width || 0;
  const target = element.firstChild ?? element;
  const write = (content: string) => {
    target.textContent = content;
  };

  write(text + suffix);
  const isShortened = trim && limit > 0 && isWider(element, limit);
  if (isShortened) {
    shorten(text, (length) => {
      write(text.slice(0, length) + (dots ? '...' : '') + suffix);
      return !isWider(element, limit);
    });
  } else if (hCenter) {
    const x = Number(element.getAttribute('x')) + (options.centerWidth ?? limit) / 2;
    element.setAttribute('text-anchor', 'middle');
    element.setAttribute('x', String(x));
  }
  return isShortened;
}

/**
 * Halves the step until it finds the longest beginning that fits, with few measurements. When even
 * the empty one is too wide, that stays.
 */
function shorten(text: string, fits: (length: number) => boolean): void {
  let step = text.length;
  let length = text.length;
  let isFitting = false;

  do {
    step /= 2;
    length += isFitting ? Math.ceil(step) : -Math.ceil(step);
    isFitting = fits(Math.max(length, 0));
  } while (step >= 0.5 || (!isFitting && length > 0));
}

function isWider(element: SVGTextElement, limit: number): boolean {
  return Geometry.svgBoxOf(element).width > limit;
}

export default fitText;
