import DataGraphics from '../util/DataGraphics.ts';
import Surface from './Surface.ts';

/**
 * The one way in which charts write to the document: a handle on one element. It keeps no state of
 * its own, so handles are made and dropped freely. No operation hands a datum on to a child.
 */

/** Null and undefined remove the attribute or style. */
export type Value = string | number | boolean | null | undefined;
export type Values = Readonly<Record<string, Value>>;

/** The element that a tag makes: "div" and "span" are HTML, all others SVG. */
export type ElementOf<Tag extends string> = Tag extends 'div' | 'span'
  ? HTMLElement
  : Tag extends keyof SVGElementTagNameMap
    ? SVGElementTagNameMap[Tag]
    : SVGElement;

export type DrawnElement = SVGElement | HTMLElement;

interface Listening {
  type: string;
  listener: EventListener;
  capture: boolean;
}

const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';
const listeners = new WeakMap<Element, Map<string, Listening>>();

export class Selection<E extends DrawnElement = DrawnElement> {
  static readonly SVG_NAMESPACE = SVG_NAMESPACE;

  readonly node: E;

  constructor(node: E) {
    this.node = node;
  }

  /** A new element that is not in the document yet. */
  static create<Tag extends string>(tag: Tag, attributes?: Values): Selection<ElementOf<Tag>> {
    const source = Surface.current();
    const node =
      tag === 'div' || tag === 'span'
        ? source.createElement(tag)
        : source.createElementNS(SVG_NAMESPACE, tag);
    const selection = new Selection(node as ElementOf<Tag>);

    for (const name in attributes) {
      const value = attributes[name];
      if (value !== null && value !== undefined) {
        node.setAttribute(name, String(value));
      }
    }
    return selection;
  }

  /** A new last child. Attributes given here cost less than those written afterwards. */
  append<Tag extends string>(tag: Tag, attributes?: Values): Selection<ElementOf<Tag>> {
    const child = Selection.create(tag, attributes);
    this.node.appendChild(child.node);
    return child;
  }

  /** A new child before the given one, or the last when there is none. */
  insert<Tag extends string>(
    tag: Tag,
    before: Selection | Node | null | undefined,
    attributes?: Values,
  ): Selection<ElementOf<Tag>> {
    const child = Selection.create(tag, attributes);
    this.node.insertBefore(
      child.node,
      before instanceof Selection ? before.node : (before ?? null),
    );
    return child;
  }

  /** The child with these classes; it is appended when there is none. */
  ensure<Tag extends string>(tag: Tag, classes: string): Selection<ElementOf<Tag>> {
    return this.child<ElementOf<Tag>>(classes) ?? this.append(tag, { class: classes });
  }

  /**
   * Exactly one child with these classes for each datum: those that are there are used in their order,
   * missing ones are appended and the rest removed. Each child holds its datum afterwards.
   */
  join<Tag extends string>(
    tag: Tag,
    classes: string,
    data: readonly unknown[],
  ): Selection<ElementOf<Tag>>[] {
    const present = this.children<ElementOf<Tag>>(classes);

    for (const surplus of present.splice(data.length)) {
      surplus.remove();
    }
    return data.map((datum, index) =>
      (present[index] ?? this.append(tag, { class: classes })).datum(datum),
    );
  }

  /** The first direct child that has all these classes. Cheaper than `select`. */
  child<C extends DrawnElement = DrawnElement>(classes: string): Selection<C> | null {
    for (let child = this.node.firstElementChild; child; child = child.nextElementSibling) {
      if (hasClasses(child, classes)) {
        return new Selection(child as C);
      }
    }
    return null;
  }

  /** The direct children, or those that have all these classes. */
  children<C extends DrawnElement = DrawnElement>(classes?: string): Selection<C>[] {
    const found: Selection<C>[] = [];

    for (let child = this.node.firstElementChild; child; child = child.nextElementSibling) {
      if (!classes || hasClasses(child, classes)) {
        found.push(new Selection(child as C));
      }
    }
    return found;
  }

  select<C extends DrawnElement = DrawnElement>(selector: string): Selection<C> | null {
    const found = this.node.querySelector<C>(selector);
    return found && new Selection(found);
  }

  selectAll<C extends DrawnElement = DrawnElement>(selector: string): Selection<C>[] {
    return Array.from(this.node.querySelectorAll<C>(selector), (found) => new Selection(found));
  }

  parent(): Selection | null {
    const parent = this.node.parentElement;
    return parent && new Selection(parent);
  }

  attr(name: string): string | null;
  attr(name: string, value: Value): this;
  attr(name: string, ...given: [Value?]): this | string | null {
    if (given.length === 0) {
      return this.node.getAttribute(name);
    }

    const [value] = given;
    if (value === null || value === undefined) {
      this.node.removeAttribute(name);
    } else {
      this.node.setAttribute(name, String(value));
    }
    return this;
  }

  attrs(attributes: Values): this {
    for (const name in attributes) {
      this.attr(name, attributes[name]);
    }
    return this;
  }

  /** An inline style by its CSS name ("font-size"). An attribute, where one exists, costs far less. */
  style(name: string): string;
  style(name: string, value: Value): this;
  style(name: string, ...given: [Value?]): this | string {
    if (given.length === 0) {
      return this.node.style.getPropertyValue(name);
    }

    const [value] = given;
    if (value === null || value === undefined) {
      this.node.style.removeProperty(name);
    } else {
      this.node.style.setProperty(name, String(value));
    }
    return this;
  }

  styles(styles: Values): this {
    for (const name in styles) {
      this.style(name, styles[name]);
    }
    return this;
  }

  /** Tests, adds or removes classes; several are separated by blanks. */
  classed(classes: string): boolean;
  classed(classes: string, present: boolean): this;
  classed(classes: string, present?: boolean): this | boolean {
    if (present === undefined) {
      return hasClasses(this.node, classes);
    }
    this.node.classList[present ? 'add' : 'remove'](...namesOf(classes));
    return this;
  }

  text(): string;
  text(value: Value): this;
  text(...given: [Value?]): this | string {
    if (given.length === 0) {
      return this.node.textContent ?? '';
    }
    this.node.textContent = String(given[0] ?? '');
    return this;
  }

  translate(x: number, y: number): this {
    return this.attr('transform', `translate(${x}, ${y})`);
  }

  /** The element's datum, which is also its data context. */
  datum<T = unknown>(): T | undefined;
  datum(value: unknown): this;
  datum(...given: [unknown?]): unknown {
    if (given.length === 0) {
      return DataGraphics.getContext(this.node);
    }
    DataGraphics.setDatum(this.node, given[0]);
    return this;
  }

  /** Listens under a name, "type" or "type.namespace". A name has one listener; null removes it. */
  on<T extends Event = Event>(
    name: string,
    listener: ((event: T) => void) | null,
    capture = false,
  ): this {
    const named = listeners.get(this.node) ?? new Map<string, Listening>();
    const former = named.get(name);

    if (former) {
      this.node.removeEventListener(former.type, former.listener, former.capture);
      named.delete(name);
    }
    if (listener) {
      const type = name.split('.', 1)[0];
      // a function of its own, since the document would take one listener under two names only once
      const call: EventListener = (event) => listener(event as T);
      this.node.addEventListener(type, call, capture);
      listeners.set(this.node, named.set(name, { type, listener: call, capture }));
    }
    return this;
  }

  /** Removes all children. */
  empty(): this {
    if (this.node.hasChildNodes()) {
      this.node.textContent = '';
    }
    return this;
  }

  remove(): this {
    this.node.remove();
    return this;
  }
}

function namesOf(classes: string): string[] {
  return classes.split(' ').filter(Boolean);
}

function hasClasses(element: Element, classes: string): boolean {
  const own = element.getAttribute('class');
  if (own === null || own === classes) {
    return own !== null;
  }
  const padded = ` ${own} `;
  return namesOf(classes).every((name) => padded.includes(` ${name} `));
}

export default Selection;
