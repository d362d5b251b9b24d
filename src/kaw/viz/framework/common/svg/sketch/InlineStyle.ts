type Styled = Pick<Element, 'getAttribute' | 'setAttribute'>;

/** The "style" attribute of a sketched element, read and written by its declarations. */
export class InlineStyle {
  private readonly _element: Styled;

  constructor(element: Styled) {
    this._element = element;
  }

  getPropertyValue(name: string): string {
    return this._read().get(name) ?? '';
  }

  /** As in a document, a value cannot bring further declarations along. */
  setProperty(name: string, value: string): void {
    if (!value) {
      this.removeProperty(name);
    } else if (!value.includes(';')) {
      this._write(this._read().set(name, value));
    }
  }

  removeProperty(name: string): void {
    const declarations = this._read();
    if (declarations.delete(name)) {
      this._write(declarations);
    }
  }

  private _read(): Map<string, string> {
    const found = this._element.getAttribute('style')?.matchAll(/([^:;\s]+): *([^;]+)/g) ?? [];
    return new Map(Array.from(found, ([, name, value]) => [name, value]));
  }

  private _write(declarations: Map<string, string>): void {
    const texts = Array.from(declarations, ([name, value]) => `${name}: ${value};`);
    this._element.setAttribute('style', texts.join(' '));
  }
}

export default InlineStyle;
