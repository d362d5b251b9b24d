import jQuery from '../../../../ui/dom/jQuery.ts';
import type { Handler } from './ElementEvents.ts';
import ElementEvents from './ElementEvents.ts';

type Styles = Record<string, unknown>;

const BIND_USAGE =
  'Invalid arguments, you must pass in two arguments, ' +
  'the first one is event type in string, and the second one is a function.';
const UNBIND_USAGE =
  'Invalid arguments, you must pass in one or two arguments, ' +
  'the first one (mandatory) is event type in string, ' +
  'and the second one (optional) is a function.';

// What was left with an element goes when the element does.
const eventsOf = new WeakMap<object, ElementEvents>();
const dataOf = new WeakMap<object, Map<string, unknown>>();

// biome-ignore lint/suspicious/noExplicitAny: what code from outside has handed over
type Target = any;

/** One element for code from outside: given itself, as "#" with its id, or in a jQuery object. */
export class DomUtils {
  /** Null when there is no element of the id. */
  readonly elem: Target;

  constructor(...given: [target: unknown]) {
    if (given.length !== 1) {
      throw new Error('One and only one argument is expected.');
    }
    this.elem = elementOf(given[0]);
  }

  /** Reads a style as it is shown, or sets one or several. A number is a length in pixels. */
  static css(element: HTMLElement | SVGElement, ...given: [string | Styles, unknown?]): unknown {
    const [name, value] = given;

    if (typeof name !== 'string') {
      for (const entry of Object.entries(name)) {
        DomUtils.css(element, ...entry);
      }
    } else if (value === undefined) {
      return styleOf(element, name);
    } else {
      const isLength = value !== null && !Number.isNaN(Number(value));
      Object.assign(element.style, { [memberOf(name)]: isLength ? `${value}px` : value });
    }
  }

  css(...given: [string | Styles, unknown?]): unknown {
    return DomUtils.css(this.elem, ...given);
  }

  width(value?: string | number): number | undefined {
    return this._length('width', value);
  }

  height(value?: string | number): number | undefined {
    return this._length('height', value);
  }

  /** Where the element is in the page. */
  offset(...given: unknown[]): { top: number; left: number } | undefined {
    if (given.length > 0) {
      throw new Error("Don't support set offset.");
    }
    return this.elem.ownerDocument ? jQuery(this.elem).offset() : undefined;
  }

  /** The nearest element around this one that has a position of its own, or else the root. */
  offsetParent(): Element {
    return jQuery(this.elem).offsetParent()[0];
  }

  /** Reads an attribute, or sets it and answers this wrapper. */
  attr(name: string): string | null;
  attr(name: string, value: unknown): this;
  attr(...given: [name: string, value?: unknown]): unknown {
    const count: number = given.length;

    if (count !== 1 && count !== 2) {
      throw new Error(`Illegal argument number = ${count}`);
    }
    if (count === 1) {
      return this.elem.getAttribute(given[0]);
    }
    this.elem.setAttribute(...given);
    return this;
  }

  /** A handler that answers false stops the event and what it would usually do. */
  bind(...given: [type: string, handler: Handler]): void {
    if (given.length !== 2 || !isType(given[0]) || !isHandler(given[1])) {
      throw new Error(BIND_USAGE);
    }
    if (!(this.elem instanceof CharacterData)) {
      const events = eventsOf.get(this.elem) ?? new ElementEvents(this.elem);
      eventsOf.set(this.elem, events);
      events.add(...given);
    }
  }

  /** Removes a handler, all of a type, or all. */
  unbind(...given: [type?: string, handler?: Handler]): void {
    const tests = [isType, isHandler];

    if (given.length > 2 || !given.every((value, index) => tests[index](value))) {
      throw new Error(UNBIND_USAGE);
    }
    eventsOf.get(this.elem)?.remove(...given);
  }

  /** Reads what was left under the key, or leaves one value or several and answers this wrapper. */
  data(key: string): unknown;
  data(...added: [key: string, value: unknown] | [values: Record<string, unknown>]): this;
  data(...given: [key: string | Record<string, unknown>, value?: unknown]): unknown {
    const [key, value] = given;

    if (typeof key === 'string' && given.length === 1) {
      return dataOf.get(this.elem)?.get(key);
    }
    const added = typeof key === 'string' ? { [key]: value } : key;
    dataOf.set(this.elem, new Map([...(dataOf.get(this.elem) ?? []), ...Object.entries(added)]));
    return this;
  }

  removeData(key: string): void {
    dataOf.get(this.elem)?.delete(key);
  }

  private _length(name: string, value: string | number | undefined): number | undefined {
    if (this.elem === this.elem.window || this.elem.nodeType === Node.DOCUMENT_NODE) {
      throw new Error('this method does not support window or document');
    }
    const result = String(this.css(name, value));
    return value === undefined ? Number.parseFloat(result) || 0 : undefined;
  }
}

function elementOf(target: Target): unknown {
  if (typeof target === 'string') {
    if (!/^#./.test(target)) {
      throw new Error('Only support id selector, please start with #');
    }
    return document.getElementById(target.slice(1));
  }
  if (target?.jquery) {
    return target[0];
  }
  if (!target?.nodeType) {
    throw new Error('The argument passed in must be an HTML node.');
  }
  return target;
}

/** An element that was never shown has only the styles of its own. */
function styleOf(element: HTMLElement | SVGElement, name: string): unknown {
  const shown = window.getComputedStyle(element);
  const member = memberOf(name) as 'width';
  const style = shown.getPropertyValue(name) || shown[member];

  return style || element.isConnected ? style : element.style[member];
}

/** "border-top-width" is the member `borderTopWidth`. */
function memberOf(name: string): string {
  return name
    .replace(/^-ms-/, 'ms-')
    .replace(/-([\da-z])/gi, (_, first: string) => first.toUpperCase());
}

function isType(value: unknown): boolean {
  return typeof value === 'string';
}

function isHandler(value: unknown): boolean {
  return typeof value === 'function';
}

export default DomUtils;
