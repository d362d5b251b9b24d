/** Where the elements of a graph are, for whoever wants to show one. */
import { Group } from '../Group.ts';
import { Line } from '../Line.ts';
import type { Point } from '../layout/Geometry.ts';
import type { Node } from '../Node.ts';

export type GraphElement = Node | Line | Group;

const places = {
  /** The element, or the collapsed group in which it lies. */
  shownFor(element: GraphElement): GraphElement {
    return element instanceof Line ? element : (element._getShownGroup() ?? element);
  },

  middleOf(element: GraphElement): Point {
    if (element instanceof Line) {
      const [source, target] = [element.getSource(), element.getTarget()];
      return between(toPoint(source), toPoint(target));
    }
    const { x, y } = toPoint(element);
    return { x: x + element._iWidth / 2, y: y + element._iHeight / 2 };
  },

  /** The point that has to be seen where the element has the focus. */
  referenceOf(element: GraphElement): Point {
    if (element instanceof Line) {
      const { center, apex } = element._getArrowFragmentVector();
      return between(center, apex);
    }
    return element instanceof Group ? toPoint(element) : element.getCenterPosition();
  },
};

function toPoint(element?: { getX(): number | null; getY(): number | null }): Point {
  return { x: element?.getX() ?? 0, y: element?.getY() ?? 0 };
}

function between(p: Point, q: Point): Point {
  return { x: (p.x + q.x) / 2, y: (p.y + q.y) / 2 };
}

export default places;
