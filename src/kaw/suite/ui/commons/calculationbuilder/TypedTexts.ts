export interface TypedText {
  text: string;
  /** Of the caret. */
  position: number;
}

/**
 * What the user has typed into a line, step by step. The browser can't go back to it, since each text is drawn
 * anew with its marks.
 */
export class TypedTexts {
  readonly #steps: TypedText[] = [];
  #index = -1;

  add(before: string, next: TypedText): void {
    if (this.#steps[this.#index]?.text !== before) {
      this.#push({ text: before, position: before.length });
    }
    this.#push(next);
  }

  /** The text before the present one, or with 1 the one after it. A text that nobody has typed has neither. */
  go(step: -1 | 1, present: string): TypedText | undefined {
    const found =
      this.#steps[this.#index]?.text === present ? this.#steps[this.#index + step] : undefined;
    this.#index += found ? step : 0;
    return found;
  }

  #push(typed: TypedText): void {
    this.#index += 1;
    this.#steps.splice(this.#index, this.#steps.length, typed);
  }
}
export default TypedTexts;
