import type UIComponent from './UIComponent.ts';

export interface Point {
  x: number;
  y: number;
}

/** A point as two numbers or as a record, and then the component in whose space it is. */
export type PointArguments =
  [x: number, y: number, other?: UIComponent | null] | [point: Point, other?: UIComponent | null];

/**
 * Points in the spaces of the components of one tree. The origin of a component's space is the top left
 * corner of its frame; the top component's own frame takes no part.
 */
const componentSpace = {
  read(given: PointArguments): { point: Point; other?: UIComponent } {
    const [first, second, third] = given;
    const [x, y, other] =
      typeof first === 'object' ? [first.x, first.y, second] : [first, second, third];
    const isInTree = typeof other === 'object' && other?.root;
    return { point: { x: Number(x), y: Number(y) }, other: isInTree ? other : undefined };
  },

  /** Brings a point from the space of another component, or else of the root, into that of this one. */
  convert(point: Point, to: UIComponent, from = to.root): Point {
    if (!to.root || !from) {
      return point;
    }
    const inner = climb(to, from);
    if (inner.end === from) {
      return minus(point, inner.offset);
    }
    const outer = climb(from, to);
    const moved = { x: point.x + outer.offset.x, y: point.y + outer.offset.y };
    return outer.end === to ? moved : minus(moved, inner.offset);
  },

  /** The component in front, as deep as possible, that has the point; the point is in the top's space. */
  hitTest(top: UIComponent, point: Point): UIComponent | undefined {
    if (!top.visibility()) {
      return undefined;
    }
    const path = [{ component: top, children: top.children.iterator(true) }];

    for (let last = path.at(-1); last; last = path.at(-1)) {
      const { component, children } = last;

      if (children.hasNext()) {
        const child = children.next()!;
        if (child.visibility()) {
          path.push({ component: child, children: child.children.iterator(true) });
        }
      } else if (isWithin(componentSpace.convert(point, component, top), component, point)) {
        return component;
      } else {
        path.pop();
      }
    }
    return undefined;
  },
};

/** Adds the origins up from a component to the wanted one, or else to the top of its tree. */
function climb(start: UIComponent, wanted: UIComponent | undefined) {
  const offset = { x: 0, y: 0 };
  let end = start;

  while (end !== wanted && end.parent) {
    const { x, y } = end.frame();
    offset.x += x;
    offset.y += y;
    end = end.parent;
  }
  return { end, offset };
}

function minus(point: Point, offset: Point): Point {
  return { x: point.x - offset.x, y: point.y - offset.y };
}

function isWithin({ x, y }: Point, component: UIComponent, original: Point): boolean {
  const { width, height } = component.size();
  const isInFrame = x >= 0 && x < width && y >= 0 && y < height;
  return isInFrame && component.pointContent(original.x, original.y);
}

export default componentSpace;
