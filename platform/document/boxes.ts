import { type Box, type Matrix, mapBox, multiply } from './matrix.ts';
import type { DocumentWindow } from './services.ts';
import { isOutermostSvg, type SvgBoxes } from './svgBoxes.ts';

const nothing: Box = { x: 0, y: 0, width: 0, height: 0 };

/**
 * Where elements are on the page as far as that is known without a layout: from sizes and
 * positions in pixels (or in per cent of those) in inline styles and attributes. The rest is 0.
 */
export class Boxes {
  private readonly window: DocumentWindow;
  private readonly svg: SvgBoxes;

  constructor(window: DocumentWindow, svg: SvgBoxes) {
    this.window = window;
    this.svg = svg;
  }

  boxOf(element: Element): Box {
    const { innerWidth, innerHeight, document } = this.window;
    if (!element.isConnected) {
      return nothing;
    }
    if (element === document.documentElement || element === document.body) {
      return { x: 0, y: 0, width: innerWidth, height: innerHeight };
    }
    if (isSvg(element) && !isOutermostSvg(element)) {
      return this.boxInSvg(element);
    }

    const parent = element.parentElement ? this.boxOf(element.parentElement) : nothing;
    return {
      x: parent.x + measure(element, 'left', parent.width),
      y: parent.y + measure(element, 'top', parent.height),
      width: measure(element, 'width', parent.width),
      height: measure(element, 'height', parent.height),
    };
  }

  /** Whether the element takes part in the page at all. */
  isRendered(element: Element): boolean {
    for (let node: Element | null = element; node; node = node.parentElement) {
      if ((node as HTMLElement).hidden || styleOf(node, 'display') === 'none') {
        return false;
      }
    }
    return element.isConnected;
  }

  /** From the coordinates of an SVG element to those of the page. */
  screenMatrixOf(element: Element): Matrix {
    const root = outermostSvg(element);
    const { x, y } = root ? this.boxOf(root) : nothing;
    return multiply([1, 0, 0, 1, x, y], this.svg.matrixOf(element));
  }

  private boxInSvg(element: Element): Box {
    return mapBox(this.screenMatrixOf(element), this.svg.boxOf(element) ?? nothing);
  }
}

/** A size or position in pixels; percentages are those of the given whole. */
function measure(element: Element, side: string, whole: number): number {
  const value = styleOf(element, side) || element.getAttribute(side) || '';
  const [, digits, unit] = /^\s*([-+]?[\d.]+)(px|r?em|%)?\s*$/.exec(value) ?? [];
  const number = Number.parseFloat(digits);
  if (Number.isNaN(number)) {
    return 0;
  }
  return number * ({ em: 16, rem: 16, '%': whole / 100 }[unit] ?? 1);
}

export function isSvg(element: Element): boolean {
  return element.namespaceURI === 'http://www.w3.org/2000/svg';
}

function outermostSvg(element: Element): Element | null {
  let node: Element | null = element;
  while (node && !isOutermostSvg(node)) {
    node = node.parentElement;
  }
  return node;
}

function styleOf(element: Element, name: string): string {
  return element.hasAttribute('style') ? (element as HTMLElement).style.getPropertyValue(name) : '';
}
