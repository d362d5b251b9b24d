/** Caret and selection of an editable element, as places in its text. */
export interface TextRange {
  start: number;
  length: number;
}

export class Caret {
  readonly #findElement: () => HTMLElement | null;
  #last: TextRange | undefined;

  constructor(findElement: () => HTMLElement | null) {
    this.#findElement = findElement;
  }

  /** Where the user has turned to something else, the last range counts. Undefined before there was one. */
  getRange(): TextRange | undefined {
    const element = this.#findElement();
    const selection = document.getSelection();
    const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined;

    if (element && range && element.contains(range.commonAncestorContainer)) {
      const before = document.createRange();
      before.selectNodeContents(element);
      before.setEnd(range.startContainer, range.startOffset);
      this.#last = { start: before.toString().length, length: range.toString().length };
    }
    return this.#last;
  }

  /** Between two spans the caret is at the end of the first, so that typing goes on there. */
  setPosition(position: number): void {
    const spans = Array.from(this.#findElement()?.childNodes ?? []);
    let start = 0;
    for (const span of spans) {
      const length = span.textContent!.length;
      if (start + length >= position || span === spans.at(-1)) {
        const text = span.firstChild ?? span;
        document.getSelection()?.collapse(text, Math.min(position - start, length));
        break;
      }
      start += length;
    }
    this.#last = { start: position, length: 0 };
  }
}

export default Caret;
