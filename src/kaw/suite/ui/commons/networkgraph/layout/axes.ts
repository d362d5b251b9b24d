/** Places and sizes of nodes and groups by axis, so that one text serves both directions. */
import type { Group } from '../Group.ts';
import type { Node } from '../Node.ts';

export type Axis = 'x' | 'y';

const axes = {
  /** Not a number where the element has no place yet. */
  place(element: Node | Group, axis: Axis): number {
    return (axis === 'x' ? element.getX() : element.getY()) ?? Number.NaN;
  },

  size(element: Node | Group, axis: Axis): number {
    return axis === 'x' ? element._iWidth : element._iHeight;
  },

  /** An element without a place stays without one. */
  move(element: Node | Group, axis: Axis, place: number): void {
    if (Number.isFinite(place)) {
      element[axis === 'x' ? 'setX' : 'setY'](place);
    }
  },

  resize(group: Group, axis: Axis, size: number): void {
    group[axis === 'x' ? '_iWidth' : '_iHeight'] = size;
  },

  other(axis: Axis): Axis {
    return axis === 'x' ? 'y' : 'x';
  },
};

export default axes;
