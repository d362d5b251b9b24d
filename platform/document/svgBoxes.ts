/*
 * Computes the boxes of SVG elements from their attributes, without drawing anything. `boxOf`
 * picks a rule by element name: simple shapes take their numbers, paths go to `pathBox`, text to
 * the layout it was given, and containers recurse into their children. A child's box is mapped
 * through the child's own transform before it joins the others, while the transform of the element
 * asked about is left out. `matrixOf` supplies that part by walking up the ancestors. The class
 * caches no boxes or matrices, so a changed attribute counts at the next call.
 */
import {
  type Box,
  boxAround,
  identity,
  type Matrix,
  mapBox,
  multiply,
  parseTransform,
  union,
} from './matrix.ts';
import { pathBox } from './pathBox.ts';
import type { SvgText } from './svgText.ts';

/** Elements that are never drawn where they stand. */
const undrawn = new Set([
  'clipPath',
  'defs',
  'desc',
  'filter',
  'linearGradient',
  'marker',
  'mask',
  'metadata',
  'pattern',
  'radialGradient',
  'script',
  'style',
  'symbol',
  'title',
]);

/** Boxes of SVG elements, from their attributes and transforms. */
export class SvgBoxes {
  private readonly text: SvgText;

  constructor(text: SvgText) {
    this.text = text;
  }

  /** The box in the element's own coordinates; null where nothing is drawn. */
  boxOf(element: Element): Box | null {
    const number = (name: string) => readNumber(element, name);

    switch (element.localName) {
      case 'rect':
      case 'image':
      case 'foreignObject':
        return { x: number('x'), y: number('y'), width: number('width'), height: number('height') };
      case 'circle':
        return ellipse(number('cx'), number('cy'), number('r'), number('r'));
      case 'ellipse':
        return ellipse(number('cx'), number('cy'), number('rx'), number('ry'));
      case 'line':
        return boxAround([
          [number('x1'), number('y1')],
          [number('x2'), number('y2')],
        ]);
      case 'polyline':
      case 'polygon':
        // In path data, coordinate pairs that follow the first one after M are lines. A polygon's
        // closing edge can't enlarge the box, so both elements share this.
        return pathBox(`M${element.getAttribute('points') ?? ''}`);
      case 'path':
        return pathBox(element.getAttribute('d') ?? '');
      case 'text':
      case 'tspan':
      case 'textPath':
        return union(this.text.boxes(element));
      case 'use':
        return this.boxOfUse(element);
      default:
        return this.boxOfChildren(element);
    }
  }

  /** The transform from the element's own coordinates to those of its outermost SVG element. */
  matrixOf(element: Element): Matrix {
    let matrix = identity;
    for (
      let node: Element | null = element;
      node && !isOutermostSvg(node);
      node = node.parentElement
    ) {
      // The walk goes outwards, so each ancestor's transform is put to the left of those already
      // gathered.
      matrix = multiply(outerTransform(node), matrix);
    }
    return matrix;
  }

  private boxOfUse(element: Element): Box | null {
    // Drops the leading "#", so "#icon" looks up "icon". A missing or empty reference finds no
    // target and gives null.
    const id = (element.getAttribute('href') ?? element.getAttribute('xlink:href') ?? '').slice(1);
    const target = id && element.ownerDocument.getElementById(id);
    const box = target ? this.boxOf(target) : null;
    return (
      box && {
        ...box,
        x: box.x + readNumber(element, 'x'),
        y: box.y + readNumber(element, 'y'),
      }
    );
  }

  private boxOfChildren(element: Element): Box | null {
    const boxes: Box[] = [];
    for (const child of element.children) {
      // Only children are tested here. An element asked for directly, such as a symbol that `use`
      // refers to, still gets its box.
      if (!undrawn.has(child.localName) && !isHidden(child)) {
        const box = this.boxOf(child);
        if (box) {
          boxes.push(mapBox(outerTransform(child), box));
        }
      }
    }
    return union(boxes);
  }
}

/**
 * An SVG element with no parent, or with an HTML parent, is outermost; one directly inside another
 * SVG element is not.
 */
export function isOutermostSvg(element: Element): boolean {
  return (
    element.localName === 'svg' && element.parentElement?.namespaceURI !== element.namespaceURI
  );
}

function ellipse(cx: number, cy: number, rx: number, ry: number): Box {
  return { x: cx - rx, y: cy - ry, width: 2 * rx, height: 2 * ry };
}

/** An inner SVG element is moved by its position as well. */
function outerTransform(element: Element): Matrix {
  const transform = parseTransform(element.getAttribute('transform'));
  return element.localName === 'svg'
    ? multiply(transform, [1, 0, 0, 1, readNumber(element, 'x'), readNumber(element, 'y')])
    : transform;
}

function isHidden(element: Element): boolean {
  return (
    element.getAttribute('display') === 'none' ||
    (element as SVGElement).style?.getPropertyValue('display') === 'none'
  );
}

/** Percentages are those of the nearest SVG element's size. */
function readNumber(element: Element, name: string): number {
  const value = element.getAttribute(name) ?? '';
  // A missing or unreadable attribute counts as 0.
  const number = Number.parseFloat(value) || 0;
  if (!value.endsWith('%')) {
    return number;
  }
  // The search starts at the parent, so that an SVG element's own size isn't measured against
  // itself. A width of "50%" inside one that is 200 wide gives 100; with no SVG element above, a
  // percentage gives 0.
  const viewport = element.parentElement?.closest('svg');
  const side = /^(y|height|cy|ry)/.test(name) ? 'height' : 'width';
  return viewport ? (number / 100) * readNumber(viewport, side) : 0;
}
