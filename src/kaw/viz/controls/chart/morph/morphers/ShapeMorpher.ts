/** Changes one side of how a shape looks, such as its colours, while it grows out of an old one. */
export interface ShapeMorpher {
  /**
   * At 0 percent the drawn shape looks like the old one, at 100 like the new. Without an old one it
   * appears. What the morpher does not know it leaves alone.
   */
  svg(
    from: Element | null | undefined,
    to: Element | null | undefined,
    display: Element | null | undefined,
    percentage: number,
  ): void;
}
