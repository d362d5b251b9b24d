import { attributeValue, fontOf } from './fonts.ts';
import type { DocumentWindow } from './services.ts';

/** What SVG elements may say of their text in attributes; jsdom goes by styles alone. */
const textProperties = [
  'dominant-baseline',
  'font-family',
  'font-size',
  'font-style',
  'font-weight',
  'letter-spacing',
  'text-anchor',
  'word-spacing',
];

/**
 * Adds to jsdom's computed styles what SVG attributes say, and answers font sizes in pixels. Text
 * properties are looked up when they are read: most callers want to know something else.
 */
export function createGetComputedStyle(window: DocumentWindow) {
  const { document, getComputedStyle } = window;
  const elements = new WeakMap<CSSStyleDeclaration, Element>();
  const inherited = Object.getPrototypeOf(getComputedStyle(document.documentElement));

  function getPropertyValue(this: CSSStyleDeclaration, name: string): string {
    const element = elements.get(this)!;
    const said = textProperties.includes(name) ? attributeValue(element, name) : undefined;
    const value = said || inherited.getPropertyValue.call(this, name);
    return name === 'font-size' && !value.endsWith('px') ? `${fontOf(element).size}px` : value;
  }

  const extended = Object.create(inherited, { getPropertyValue: { value: getPropertyValue } });
  for (const name of textProperties) {
    const member = name.replace(/-(.)/g, (_, letter) => letter.toUpperCase());
    const get = function (this: CSSStyleDeclaration) {
      return getPropertyValue.call(this, name);
    };
    Object.defineProperties(extended, { [name]: { get }, [member]: { get } });
  }

  return (element: Element, pseudoElement?: string | null): CSSStyleDeclaration => {
    if (pseudoElement) {
      // these are not part of the document: they have the style of an element without any
      return getComputedStyle(document.createElement('span'));
    }
    const style = getComputedStyle(element);
    elements.set(style, element);
    return Object.setPrototypeOf(style, extended);
  };
}
