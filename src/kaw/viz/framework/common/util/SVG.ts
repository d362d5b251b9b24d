import type { MarkerOptions } from '../svg/markerPath.ts';
import markerPath from '../svg/markerPath.ts';
import type { ElementOf } from '../svg/Selection.ts';
import Selection from '../svg/Selection.ts';
import type { PathPoint, Thinning } from '../svg/simplifyPoints.ts';
import simplifyPoints from '../svg/simplifyPoints.ts';

/** Bare SVG nodes, path texts and the transforms between nodes. */

export interface Matrix {
  a: number;
  b: number;
  c: number;
  d: number;
  e: number;
  f: number;
}

export interface PathOptions extends Thinning {
  points: readonly PathPoint[];
}

const TRANSLATION = /translate\(\s*([^\s,)]+)(?:[\s,]+([^\s,)]+))?/;

const SVG = {
  /** A new element: detached, or the reference's last child, or with the flag its sibling before it. */
  create<Tag extends string>(
    tag: Tag,
    reference?: Element | null,
    before?: boolean,
  ): ElementOf<Tag> {
    if (!reference) {
      return Selection.create(tag).node;
    }
    const element = reference.ownerDocument.createElementNS(reference.namespaceURI, tag);

    if (before) {
      reference.before(element);
    } else {
      reference.appendChild(element);
    }
    return element as ElementOf<Tag>;
  },

  /** Always one of the document, whatever the chart is drawn on. */
  createSVGNode<Tag extends string>(tag: Tag): ElementOf<Tag> {
    return document.createElementNS(Selection.SVG_NAMESPACE, tag) as ElementOf<Tag>;
  },

  /** The path through the points; a gap starts a new stretch. */
  outputPath(points: readonly PathPoint[]): string {
    let path = '';
    let command = 'M';

    for (const point of points) {
      if (point) {
        path += `${command}${point[0]},${point[1]}`;
      }
      command = point ? 'L' : 'M';
    }
    return path;
  },

  simplifyPoints,

  /** The path through the points, thinned first when the options say which way the line runs. */
  generatePath(options: PathOptions): string {
    const { points, isHorizontal } = options;
    return SVG.outputPath(
      typeof isHorizontal === 'boolean' ? simplifyPoints(points, options) : points,
    );
  },

  /** The outline of a marker around the origin. */
  generateMarkerPath(options: MarkerOptions): string {
    return markerPath(options);
  },

  /** How far the element's own transform moves it. Far cheaper than asking for a matrix. */
  translationOf(element: Element): { x: number; y: number } {
    return SVG.parseTranslation(element.getAttribute('transform'));
  },

  /** How far the text of a transform moves what has it. */
  parseTranslation(transform: string | null | undefined): { x: number; y: number } {
    const [, x = 0, y = 0] = TRANSLATION.exec(transform ?? '') ?? [];
    return { x: Number(x), y: Number(y) };
  },

  /** The matrix from the element's coordinates to the target's; all zero when there is none. */
  getTransformToElement(element: SVGGraphicsElement, target: SVGGraphicsElement): Matrix {
    const own = (element as { getTransformToElement?(target: Element): Matrix })
      .getTransformToElement;
    const none = { a: 0, b: 0, c: 0, d: 0, e: 0, f: 0 };

    if (own) {
      try {
        return own.call(element, target) ?? none;
      } catch {
        return none;
      }
    }
    const fromScreen = inverse(target.getScreenCTM());
    const toScreen = element.getScreenCTM();
    return toScreen ? multiply(fromScreen, toScreen) : none;
  },
};

function inverse(matrix: Matrix | null): Matrix {
  const determinant = matrix && matrix.a * matrix.d - matrix.b * matrix.c;
  if (!determinant) {
    throw "'target' CTM is not invertible.";
  }

  const { a, b, c, d, e, f } = matrix;
  return {
    a: d / determinant,
    b: -b / determinant,
    c: -c / determinant,
    d: a / determinant,
    e: (c * f - d * e) / determinant,
    f: (b * e - a * f) / determinant,
  };
}

function multiply(m: Matrix, n: Matrix): Matrix {
  return {
    a: m.a * n.a + m.c * n.b,
    b: m.b * n.a + m.d * n.b,
    c: m.a * n.c + m.c * n.d,
    d: m.b * n.c + m.d * n.d,
    e: m.a * n.e + m.c * n.f + m.e,
    f: m.b * n.e + m.d * n.f + m.f,
  };
}

export default SVG;
