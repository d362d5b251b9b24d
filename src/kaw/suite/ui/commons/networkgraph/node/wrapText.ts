/** Breaks a text into lines that fit into a width. */
import type { SvgBase } from '../SvgBase.ts';

/** A line is a list of words. */
export type Lines = string[][];

/**
 * Measures in an SVG text element of the document. With 0 as `maxLines`, there is no limit. A word that is
 * wider than a line is split; what doesn't fit into the last line ends with "...".
 */
function wrapText(
  base: SvgBase,
  text: string | null | undefined,
  maxWidth: number,
  element: SVGTextElement,
  maxLines = 0,
): Lines {
  const words: string[] = text?.match(/\S+/g) ?? [];
  const lines: Lines = [[]];
  if (words.length === 0 || maxWidth < 0) {
    return lines;
  }
  const span = base._createElement('tspan');
  element.replaceChildren(span);

  const isTooWide = (line: string[]) => {
    span.textContent = line.join(' ');
    return span.getComputedTextLength() > maxWidth;
  };
  const shorten = (line: string, dots: boolean) =>
    base._createText(element, { text: line, width: maxWidth, dots }) ? span.textContent : line;

  while (words.length > 0) {
    const line = lines.at(-1)!;
    line.push(words.shift()!);
    if (!isTooWide(line)) {
      continue;
    }
    if (line.length > 1 && maxLines !== 1) {
      words.unshift(line.pop()!);
    }
    if (line.length === 1) {
      splitWord(line, words, shorten(line[0], false));
    }
    if (lines.length === maxLines) {
      break;
    }
    if (words.length > 0) {
      lines.push([]);
    }
  }

  const last = lines.at(-1)!;
  if (words.length > 0) {
    last.push('...');
  }
  const whole = last.join(' ');
  const fitting = shorten(whole, true);
  if (fitting !== whole) {
    lines[lines.length - 1] = [fitting];
  }
  return lines;
}

/** The line keeps the beginning that fits, at least a character; the rest is read next. */
function splitWord(line: string[], words: string[], fitting: string): void {
  const [word] = line;
  const beginning = fitting || String.fromCodePoint(word.codePointAt(0)!);
  if (beginning.length < word.length) {
    line[0] = beginning;
    words.unshift(word.slice(beginning.length));
  }
}

export default wrapText;
