/** What an attribute can be written to: a selection of elements. */
interface Attributed {
  attr(name: string, value: string): unknown;
}

/** The style of one element. Its own members are the style properties and nothing else. */
export class ElementStyle {
  // biome-ignore lint/suspicious/noExplicitAny: texts, beside the operations
  [property: string]: any;

  constructor(properties?: Readonly<Record<string, string>>) {
    Object.assign(this, properties);
  }

  /** As the declarations of a style rule. */
  toString(): string {
    return Object.entries(this)
      .map(([name, value]) => `${name}:${value};`)
      .join('');
  }

  toAttrs(selection: Attributed): void {
    for (const [name, value] of Object.entries(this)) {
      selection.attr(name, value);
    }
  }
}

export default ElementStyle;
