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

/** Adds to jsdom's computed styles what SVG attributes say, and answers font sizes in pixels. */
export function createGetComputedStyle(window: DocumentWindow) {
  const { getComputedStyle } = window;

  return (element: Element, pseudoElement?: string | null): CSSStyleDeclaration => {
    if (pseudoElement) {
      // these are not part of the document: they have the style of an element without any
      return getComputedStyle(window.document.createElement('span'));
    }

    const style = getComputedStyle(element);
    const getPropertyValue = style.getPropertyValue.bind(style);
    const values = new Map<string, string>();
    for (const name of textProperties) {
      const value = attributeValue(element, name);
      if (value) {
        values.set(name, value);
      }
    }
    if (!(values.get('font-size') ?? style.fontSize).endsWith('px')) {
      values.set('font-size', `${fontOf(element).size}px`);
    }

    for (const [name, value] of values) {
      const member = name.replace(/-(.)/g, (_, letter) => letter.toUpperCase());
      Object.defineProperties(style, { [name]: { value }, [member]: { value } });
    }
    style.getPropertyValue = (name) => values.get(name) ?? getPropertyValue(name);
    return style;
  };
}
