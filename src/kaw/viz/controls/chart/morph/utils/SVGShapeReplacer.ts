import SVG from '../../../../framework/common/util/SVG.ts';
import numbers from './numbers.ts';
import SVGShapeMetadata from './SVGShapeMetadata.ts';

const GEOMETRY = new Set(['x', 'y', 'width', 'height', 'rx', 'ry', 'x1', 'x2', 'y1', 'y2']);

/** Puts elements of one kind in the place of others. */
const SVGShapeReplacer = {
  /** With the flag the new element looks like the old one, and only lies where the attributes say. */
  replace(
    element: Element | null | undefined,
    kind: string | null | undefined,
    attributes: Readonly<Record<string, string>> = {},
    copies?: boolean,
  ): SVGElement | null {
    if (!element || !kind) {
      return null;
    }
    const replacement = SVG.createSVGNode(kind) as SVGElement;

    for (const { localName, value } of copies ? element.attributes : []) {
      if (!GEOMETRY.has(localName)) {
        replacement.setAttribute(localName, value);
      }
    }
    for (const [name, value] of Object.entries(attributes)) {
      replacement.setAttribute(name, value);
    }
    element.replaceWith(replacement);
    return SVGShapeMetadata.clone(replacement, element);
  },

  /** Rectangles, without their round corners, and lines become paths. Nothing else does. */
  replaceToPath(element: Element | null | undefined): SVGElement | null {
    const d = element && pathOf(element);
    return d ? SVGShapeReplacer.replace(element, 'path', { d }, true) : null;
  },
};

function pathOf(element: Element): string | null {
  const at = (name: string) => numbers.of(element, name);

  switch (element.localName) {
    case 'rect': {
      const [x, y] = [at('x'), at('y')];
      const [right, bottom] = [x + at('width'), y + at('height')];
      return `M${x},${y}L${right},${y}L${right},${bottom}L${x},${bottom}L${x},${y}Z`;
    }
    case 'line':
      return `M${at('x1')},${at('y1')}L${at('x2')},${at('y2')}`;
    default:
      return null;
  }
}

export default SVGShapeReplacer;
