export interface Specificity {
  b: number;
  c: number;
  d: number;
}

/** One link of a selector's chain, or of an element's way from the top. */
export interface Compound {
  nodeName?: string;
  classes: readonly string[];
}

const COMPOUND = /^([\w-]+|\*)?((?:\.[\w-]+)*)$/;

/** The selector of a style rule, without the class of the chart for which it holds. */
export class Selector {
  readonly text: string;
  private _specificity?: Specificity;
  private _chain?: readonly Compound[];

  constructor(text: string) {
    this.text = text;
  }

  /** Only classes count. */
  get specificity(): Specificity {
    return (this._specificity ??= { b: 0, c: this.text.split('.').length - 1, d: 0 });
  }

  /**
   * From the outermost to the element itself. Only selectors of classes and node names have one; the
   * others hold for the drawn elements alone.
   */
  get chain(): readonly Compound[] {
    return (this._chain ??= chainOf(this.text));
  }

  /** Whether it is not less than the other: at equal weight the later rule holds. */
  nlt(other?: Selector | null): boolean {
    return !other || this.specificity.c >= other.specificity.c;
  }
}

function chainOf(text: string): readonly Compound[] {
  const links = text
    .trim()
    .split(/\s+/)
    .map((link) => COMPOUND.exec(link));

  return links.every((link) => link?.[0])
    ? links.map((link) => ({
        nodeName: link![1] === '*' ? undefined : link![1],
        classes: link![2].split('.').slice(1),
      }))
    : [];
}

export default Selector;
