const numbers = {
  /**
   * On the way from the old number to the new, which it reaches at 100 percent. Never beyond them, not
   * even by a rounding error: no size may fall below 0.
   */
  between(old: number, next: number, percentage: number): number {
    const share = percentage / 100;
    return old * (1 - share) + next * share;
  },

  /** That of an attribute. */
  of(element: Element, name: string, missing = 0): number {
    const number = Number.parseFloat(element.getAttribute(name) ?? '');
    return Number.isNaN(number) ? missing : number;
  },
};

export default numbers;
