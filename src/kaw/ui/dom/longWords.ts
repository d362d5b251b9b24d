/**
 * For each line of a word that it has to break, a browser lays out all that follows: 100,000 letters from a server
 * can hold the page for ten seconds, and a million for good. So long words get places to break at, which nobody sees
 * and no copied text holds.
 */

/** The class of an empty element at which a word may be broken; "wbr" would also break lines that don't wrap. */
const BREAK = 'kawUiWordBreak';
const MAX_LENGTH = 500;
const PIECES = new RegExp(`[^ \\n]{1,${MAX_LENGTH}}`, 'gu');

const longWords = {
  BREAK,

  /** The parts of a text between which such an element belongs. */
  split(text: string): string[] {
    if (text.length <= MAX_LENGTH) {
      return [text];
    }
    const starts = [0];
    let end = -1;
    for (const { 0: piece, index } of text.matchAll(PIECES)) {
      if (index === end) {
        starts.push(index);
      }
      end = index + piece.length;
    }
    return starts.map((start, position) => text.slice(start, starts[position + 1]));
  },

  /** Gives these elements to all texts below a node. */
  breakBelow(parent: Node): void {
    if ((parent.textContent ?? '').length <= MAX_LENGTH) {
      return;
    }
    for (const child of Array.from(parent.childNodes)) {
      if (child.nodeType !== Node.TEXT_NODE) {
        longWords.breakBelow(child);
        continue;
      }
      const [first, ...others] = longWords.split((child as Text).data);
      if (others.length > 0) {
        const parts = others.flatMap((part) => [createBreak(), part]);
        (child as Text).replaceWith(first, ...parts);
      }
    }
  },
};

export default longWords;

function createBreak(): HTMLElement {
  const element = document.createElement('span');
  element.className = BREAK;
  return element;
}
