import { type Box, mapBox } from './matrix.ts';
import type { DocumentWindow } from './services.ts';
import { isOutermostSvg, type SvgBoxes } from './svgBoxes.ts';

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
      return { x: 0, y: 0, width: 0, height: 0 };
    }
    if (element === document.documentElement || element === document.body) {
      return { x: 0, y: 0, width: innerWidth, height: innerHeight };
    }
    if (isSvg(element) && !isOutermostSvg(element)) {
      return this.boxInSvg(element);
    }

    const origin = element.parentElement ? this.boxOf(element.parentElement) : { x: 0, y: 0 };
    return {
      x: origin.x + this.measure(element, 'left'),
      y: origin.y + this.measure(element, 'top'),
      width: this.measure(element, 'width'),
      height: this.measure(element, 'height'),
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

  private boxInSvg(element: Element): Box {
    const root = outermostSvg(element);
    const { x, y } = root ? this.boxOf(root) : { x: 0, y: 0 };
    const box = this.svg.boxOf(element) ?? { x: 0, y: 0, width: 0, height: 0 };
    const mapped = mapBox(this.svg.matrixOf(element), box);
    return { ...mapped, x: mapped.x + x, y: mapped.y + y };
  }

  private measure(element: Element, side: 'left' | 'top' | 'width' | 'height'): number {
    const value = styleOf(element, side) || element.getAttribute(side) || '';
    const number = Number.parseFloat(value);
    if (Number.isNaN(number) || /[a-z(]/i.test(value.replace(/px$|r?em$/, ''))) {
      return 0;
    }
    if (/em$/.test(value)) {
      return number * 16;
    }
    if (!value.endsWith('%')) {
      return number;
    }
    const parent = element.parentElement && this.boxOf(element.parentElement);
    const isAcross = side === 'left' || side === 'width';
    return parent ? (number / 100) * (isAcross ? parent.width : parent.height) : 0;
  }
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
