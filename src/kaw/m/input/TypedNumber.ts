/**
 * What the user types or pastes into an element for numbers. Browsers leave out what their own language has no use
 * for: an English one makes 15 of "1,5", and 200 of a German "2,00".
 */
export class TypedNumber {
  private text = '';
  private last = '';

  watch(element: HTMLInputElement): void {
    element.addEventListener('beforeinput', this.note);
    element.addEventListener('change', this.forget);
  }

  /** The whole text for what the element has left of it; without any, that itself. */
  complete(rest: string): string {
    const texts = [this.text, this.last];
    return texts.find((text) => text.replace(/[^\d.e+-]/gi, '') === rest) ?? rest;
  }

  /** Has an element for numbers show the whole text, for which it becomes one for texts. Answers whether it had to. */
  showAll(element: HTMLInputElement): boolean {
    const typed = this.complete(element.value);
    if (typed === element.value) {
      return false;
    }
    element.type = 'text';
    element.value = typed;
    return true;
  }

  private readonly note = ({ data, target }: InputEvent): void => {
    this.last = data ?? '';
    this.text = this.complete((target as HTMLInputElement).value) + this.last;
  };

  private readonly forget = (): void => {
    this.text = '';
    this.last = '';
  };
}

export default TypedNumber;
