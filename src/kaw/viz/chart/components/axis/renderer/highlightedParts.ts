import type { LevelText } from '../time/types.ts';

export interface TextPart {
  text: string;
  isHighlighted: boolean;
}

const [OPEN, CLOSE] = ['{{', '}}'];

/**
 * Cuts a text at its outermost pairs of "{{" and "}}"; nothing unless its format has such marks. A mark
 * that closes nothing stays in the text, and what follows one that is never closed is plain.
 */
function highlightedParts({ text, format }: LevelText): TextPart[] | undefined {
  if (typeof format !== 'string' || !format.includes(OPEN) || !format.includes(CLOSE)) {
    return undefined;
  }
  const parts: TextPart[] = [];
  let [from, depth] = [0, 0];

  for (const { 0: mark, index } of text.matchAll(/\{\{|\}\}/g)) {
    if (depth === (mark === OPEN ? 0 : 1)) {
      parts.push({ text: text.slice(from, index), isHighlighted: mark === CLOSE });
      from = index + mark.length;
    }
    depth = Math.max(0, depth + (mark === OPEN ? 1 : -1));
  }
  return from < text.length ? [...parts, { text: text.slice(from), isHighlighted: false }] : parts;
}

export default highlightedParts;
