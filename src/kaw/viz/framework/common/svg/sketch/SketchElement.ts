/*
 * Builds elements in memory and turns them into markup without needing a document. The factory in
 * `source` makes them and is also what an element gives as its `ownerDocument`, so code that
 * creates children through it stays within the sketch. Attributes live in two parallel lists; id,
 * class and style are read from and written to these lists. Searching and serialising follow the
 * sibling links of the base class depth first, so results and markup come in document order. Only
 * measuring needs a real document.
 */
import Geometry, { type Box } from '../../../../../ui/dom/Geometry.ts';
import InlineStyle from './InlineStyle.ts';
import matcherOf from './matcherOf.ts';
import SketchNode from './SketchNode.ts';

const HTML_NAMESPACE = 'http://www.w3.org/1999/xhtml';
const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  '\xa0': '&#160;',
};
/**
 * Text and double-quoted values break on different signs, hence two patterns. They carry no `g`
 * flag, because `test` on a global pattern would start the next call from where the last one
 * stopped.
 */
const [IN_TEXT, IN_VALUE] = [/[&<>\xa0]/, /[&<"\xa0]/];

/**
 * An element of a chart that is only wanted as markup. It has that part of an element's interface
 * which the components use while they draw, and no more: nobody sees it, and it hears no events.
 */
export class SketchElement extends SketchNode {
  /** Makes them as a document makes elements. */
  static readonly source = {
    createElement: (tag: string) => new SketchElement(HTML_NAMESPACE, tag),
    createElementNS: (namespace: string, tag: string) => new SketchElement(namespace, tag),
  };

  readonly namespaceURI: string;
  readonly localName: string;
  /** Of its attributes. There are few, so that two lists cost less than a map. */
  private readonly _names: string[] = [];
  /**
   * The value at an index belongs to the name at that index, so an entry must be added or removed
   * in both lists together.
   */
  private readonly _values: string[] = [];

  private constructor(namespace: string, tag: string) {
    super();
    this.namespaceURI = namespace;
    this.localName = tag;
  }

  get ownerDocument() {
    return SketchElement.source;
  }

  get outerHTML(): string {
    let markup = `<${this.localName}`;

    for (let index = 0; index < this._names.length; index++) {
      markup += ` ${this._names[index]}="${escaped(this._values[index], IN_VALUE)}"`;
    }
    markup += `>${escaped(this._text, IN_TEXT)}`;
    for (let child = this.firstChild; child; child = child.nextSibling) {
      markup += child.outerHTML;
    }
    return `${markup}</${this.localName}>`;
  }

  // attributes

  get id(): string {
    return this.getAttribute('id') ?? '';
  }

  getAttribute(name: string): string | null {
    const index = this._names.indexOf(name);
    return index < 0 ? null : this._values[index];
  }

  hasAttribute(name: string): boolean {
    return this._names.includes(name);
  }

  setAttribute(name: string, value: unknown): void {
    const index = this._names.indexOf(name);

    if (index < 0) {
      this._names.push(name);
      this._values.push(String(value));
    } else {
      this._values[index] = String(value);
    }
  }

  removeAttribute(name: string): void {
    const index = this._names.indexOf(name);

    if (index >= 0) {
      this._names.splice(index, 1);
      this._values.splice(index, 1);
    }
  }

  get style(): InlineStyle {
    // The style keeps no declarations of its own but goes back to the attribute on every call, so
    // one that is held on to still sees later changes.
    return new InlineStyle(this);
  }

  get classList() {
    // Read once, when the list is asked for: `add` and `remove` start from these names, so ask for
    // `classList` again after the attribute has changed.
    const own = this.getAttribute('class')?.split(' ').filter(Boolean) ?? [];
    const write = (names: string[]) => this.setAttribute('class', [...new Set(names)].join(' '));

    return {
      contains: (name: string) => own.includes(name),
      add: (...names: string[]) => write([...own, ...names]),
      // An element without classes is left untouched, so that no empty attribute appears. Taking
      // the last class away does leave `class=""`.
      remove: (...names: string[]) =>
        own.length && write(own.filter((one) => !names.includes(one))),
    };
  }

  // searching

  querySelector(selector: string): this | null {
    return this.querySelectorAll(selector)[0] ?? null;
  }

  /**
   * Tests the descendants but not the element itself, whereas `closest` begins with the element.
   */
  querySelectorAll(selector: string): this[] {
    return this._collect(matcherOf(selector), []);
  }

  closest(selector: string): this | null {
    return matcherOf(selector)(this) ? this : (this.parentNode?.closest(selector) ?? null);
  }

  // the document's part

  /** Only a document can measure shapes, so a copy visits it. */
  getBBox(): Box {
    // The copy has to hang in the body to get a layout, and within an svg tag so that the parser
    // makes SVG elements of it. The `finally` takes it out again even when measuring throws.
    const host = document.body.appendChild(document.createElement('div'));

    try {
      host.innerHTML = `<svg>${this.outerHTML}</svg>`;
      return Geometry.svgBoxOf(host.firstChild?.firstChild as SVGGraphicsElement);
    } finally {
      host.remove();
    }
  }

  addEventListener(): void {}

  removeEventListener(): void {}

  private _collect(matches: (element: this) => boolean, found: this[]): this[] {
    for (let child = this.firstChild; child; child = child.nextSibling) {
      if (matches(child)) {
        found.push(child);
      }
      child._collect(matches, found);
    }
    return found;
  }
}

export default SketchElement;

function escaped(text: string, special: RegExp): string {
  // Most texts need no change and are returned before a pattern is built. Replacing in one pass
  // keeps the new ampersands from being escaped again: `a<b` becomes `a&lt;b`.
  return text && special.test(text)
    ? text.replace(new RegExp(special, 'g'), (sign) => ENTITIES[sign])
    : text;
}
