/** Breaks a text into lines that fit into a width. */

/** A line is a list of words. */
export type Lines = string[][];

/** A text that stands in the document in one line, with single blanks. Measuring it changes nothing there. */
export type MeasuredText = Pick<SVGTextContentElement, 'getSubStringLength' | 'textContent'>;

export interface LineLimits {
  width: number;
  /** With 0, as many as it takes. */
  maxLines: number;
  /** The width of "...", with which a text ends that doesn't fit into the last line. */
  ellipsisWidth(): number;
}

/** Words stay whole where they can; one that is wider than a line is split. */
function wrapText(element: MeasuredText, { width, maxLines, ellipsisWidth }: LineLimits): Lines {
  const text = element.textContent ?? '';
  /** How many characters from there fit; at least one, so that there is an end. */
  const countFitting = (start: number, room: number) =>
    Math.max(
      findLast(text.length - start, (count) => element.getSubStringLength(start, count) <= room),
      1,
    );

  const lines: Lines = [];
  let start = 0;
  while (start < text.length) {
    const count = countFitting(start, width);
    const end = start + count;
    if (end < text.length && lines.length + 1 === maxLines) {
      const kept = countFitting(start, width - ellipsisWidth());
      lines.push([`${text.slice(start, start + kept).trimEnd()}...`]);
      break;
    }
    const isBetweenWords = end === text.length || text[end] === ' ';
    const lastBlank = isBetweenWords ? end : text.lastIndexOf(' ', end);
    const lineEnd = lastBlank > start ? lastBlank : end;
    lines.push(text.slice(start, lineEnd).split(' '));
    start = text[lineEnd] === ' ' ? lineEnd + 1 : lineEnd;
  }
  return lines.length > 0 ? lines : [[]];
}

/** The greatest count up to `limit` that is accepted, where each smaller one is too; else 0. */
function findLast(limit: number, accepts: (count: number) => boolean): number {
  if (limit === 0 || accepts(limit)) {
    return limit;
  }
  let [accepted, refused] = [0, limit];
  while (refused - accepted > 1) {
    const middle = Math.floor((accepted + refused) / 2);
    if (accepts(middle)) {
      accepted = middle;
    } else {
      refused = middle;
    }
  }
  return accepted;
}

export default wrapText;
