const numbers = {
  /** On the way from the old number to the new, which it reaches at 100 percent. */
  between: (old: number, next: number, percentage: number): number =>
    old + ((next - old) * percentage) / 100,

  /** That of an attribute. */
  of(element: Element, name: string, missing = 0): number {
    const number = Number.parseFloat(element.getAttribute(name) ?? '');
    return Number.isNaN(number) ? missing : number;
  },
};

export default numbers;
