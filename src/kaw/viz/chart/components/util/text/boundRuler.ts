import type { TextRuler } from './TextRuler.ts';

/** No place in a chart shows as much. */
const MAX_LENGTH = 1000;

/**
 * Measures only the beginning of texts that are longer than any place for them, since thousands of accents on one letter
 * cost the square of their number. Each character of these counts as a pixel at least: so they are shortened, and not
 * drawn as a whole, also where most of them have no width.
 */
function boundRuler(ruler: TextRuler): TextRuler {
  const bound = (text: string, measure: (text: string) => number) =>
    text.length <= MAX_LENGTH
      ? measure(text)
      : text.length * Math.max(measure(text.slice(0, MAX_LENGTH)) / MAX_LENGTH, 1);

  return {
    length: (text, css) => bound(text, (part) => ruler.length(part, css)),
    width: (text, ...font) => bound(text, (part) => ruler.width(part, ...font)),
    release: () => ruler.release(),
  };
}

export default boundRuler;
