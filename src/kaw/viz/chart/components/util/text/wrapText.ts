export interface WrappedText {
  /** Each keeps the delimiters that follow it. */
  lines: string[];
  maxWidth: number;
  /** The text did not fit: the last line holds the rest, and is to be shortened. */
  beyond: boolean;
  lineWidthArray: number[];
}

/** Characters after which a line may end; none lets it end after any character. */
export type Delimiters = string | readonly string[];

/** Breaks a text into lines. A word that is wider than a line ends the wrapping there. */
function wrapText(
  text: string,
  delimiters: Delimiters,
  maxWidth: number | null | undefined,
  maxLines: number,
  lengthOf: (text: string) => number,
): WrappedText {
  const limit = maxWidth ?? Number.POSITIVE_INFINITY;
  const words = maxLines === 1 ? [text] : splitIntoWords(text.trim(), delimiters);
  if (words.length === 0) {
    return { lines: [text], maxWidth: 0, beyond: false, lineWidthArray: [0] };
  }
  if (words.length === 1) {
    const length = lengthOf(text);
    const width = Math.min(length, limit);
    const beyond = length > limit || maxWidth === null || maxWidth === undefined;
    return { lines: [text], maxWidth: width, beyond, lineWidthArray: [width] };
  }

  const lines = [''];
  const lineWidthArray = [0];
  for (let index = 0; index < words.length; ) {
    const last = lines.length - 1;
    const length = lengthOf(lines[last] + words[index]);
    if (length <= limit) {
      lines[last] += words[index++];
      lineWidthArray[last] = length;
    } else if (lines[last] && lines.length !== maxLines) {
      lines.push('');
      lineWidthArray.push(0);
    } else {
      lines[last] += words.slice(index).join('');
      lineWidthArray[last] = Math.max(limit, lengthOf('M...'));
      return { lines, maxWidth: lineWidthArray[last], beyond: true, lineWidthArray };
    }
  }
  return { lines, maxWidth: Math.max(...lineWidthArray), beyond: false, lineWidthArray };
}

/** Each word comes with the run of delimiters that follows it. */
function splitIntoWords(text: string, delimiters: Delimiters): string[] {
  const breaks = new Set([...delimiters].join(''));
  const words: string[] = [];
  let isAfterDelimiter = true;

  for (const character of text) {
    const isDelimiter = breaks.has(character);
    if (words.length === 0 || breaks.size === 0 || (isAfterDelimiter && !isDelimiter)) {
      words.push(character);
    } else {
      words[words.length - 1] += character;
    }
    isAfterDelimiter = isDelimiter;
  }
  return words;
}

export default wrapText;
