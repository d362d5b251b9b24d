/*
 * Puts measuring members on the prototypes of a window's elements, so that code asking for sizes
 * gets computed numbers. One text measurer, one finder of SVG boxes and one finder of boxes in
 * general are made per call, each handed to the next, and the members share them. The client,
 * scroll and offset sizes and `getBoundingClientRect` read the same box, so they agree with one
 * another.
 */
import { Boxes, isSvg } from './boxes.ts';
import { type Matrix, parseTransform } from './matrix.ts';
import type { DocumentServices, DocumentWindow } from './services.ts';
import { SvgBoxes } from './svgBoxes.ts';
import { SvgText } from './svgText.ts';

/** Gives elements the measures that a document without layout can answer. */
export function installGeometry(window: DocumentWindow, services: DocumentServices): void {
  const text = new SvgText(services.measureText);
  const svgBoxes = new SvgBoxes(text);
  const boxes = new Boxes(window, svgBoxes);
  const { Element, HTMLElement, SVGElement, DOMRect } = window;

  extend(SVGElement.prototype, {
    getBBox(this: Element) {
      // An element without a box answers with zeros, so callers can read the sizes without a
      // check.
      const { x, y, width, height } = svgBoxes.boxOf(this) ?? { x: 0, y: 0, width: 0, height: 0 };
      return new DOMRect(x, y, width, height);
    },
    getScreenCTM(this: Element) {
      // A plain record of the six numbers, without the methods of a real matrix object.
      const [a, b, c, d, e, f] = boxes.screenMatrixOf(this);
      return { a, b, c, d, e, f };
    },
    getComputedTextLength(this: Element) {
      return text.length(this);
    },
    getSubStringLength(this: Element, start: number, count: number) {
      return text.substringLength(this, start, count);
    },
  });
  addGetters(SVGElement.prototype, {
    transform: (element) => ({ baseVal: transformList(element) }),
  });

  extend(window, { scroll: doNothing, scrollTo: doNothing, scrollBy: doNothing });
  extend(Element.prototype, {
    getBoundingClientRect(this: Element) {
      const { x, y, width, height } = boxes.boxOf(this);
      return new DOMRect(x, y, width, height);
    },
    getClientRects(this: Element) {
      // One rectangle at most, in an ordinary array; an element that isn't rendered gives an empty
      // one.
      return boxes.isRendered(this) ? [this.getBoundingClientRect()] : [];
    },
    scrollIntoView: doNothing,
    scrollTo: doNothing,
    scrollBy: doNothing,
  });
  addGetters(Element.prototype, {
    clientWidth: (element) => boxes.boxOf(element).width,
    clientHeight: (element) => boxes.boxOf(element).height,
    // Equal to the client size, so no element appears to overflow.
    scrollWidth: (element) => boxes.boxOf(element).width,
    scrollHeight: (element) => boxes.boxOf(element).height,
  });
  addGetters(HTMLElement.prototype, {
    offsetWidth: (element) => boxes.boxOf(element).width,
    offsetHeight: (element) => boxes.boxOf(element).height,
  });
}

/** Without a layout there is nothing to scroll. */
function doNothing(): void {}

/** Only what animations of transforms read. */
function transformList(element: Element) {
  const text = isSvg(element) ? element.getAttribute('transform') : null;
  // The list has one item at most, since parsing already multiplies all functions together:
  // `translate(10 0) scale(2)` counts as 1 and gives a = 2, d = 2, e = 10.
  return {
    numberOfItems: text ? 1 : 0,
    consolidate: () => (text ? { matrix: toRecord(parseTransform(text)) } : null),
  };
}

function toRecord([a, b, c, d, e, f]: Matrix) {
  return { a, b, c, d, e, f };
}

function extend(prototype: object, members: Record<string, (...args: any[]) => unknown>): void {
  for (const [name, value] of Object.entries(members)) {
    // Defining replaces a member even where plain assignment would meet a getter without a setter.
    // Scripts may still overwrite the result.
    Object.defineProperty(prototype, name, { value, writable: true, configurable: true });
  }
}

function addGetters(
  prototype: object,
  getters: Record<string, (element: Element) => unknown>,
): void {
  for (const [name, get] of Object.entries(getters)) {
    Object.defineProperty(prototype, name, {
      configurable: true,
      // Must not be an arrow function: `this` is the element being read, and it is passed on as
      // the argument.
      get(this: Element) {
        return get(this);
      },
    });
  }
}
