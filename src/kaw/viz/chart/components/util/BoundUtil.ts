import type { Selection, Values } from '../../../framework/common/svg/Selection.ts';

/** The invisible rectangle that gives the group of a component its extent. */
const BoundUtil = {
  /** Adds or resizes it. A transparent one takes pointer events; a negative size draws nothing. */
  drawBound(
    group: Selection,
    width: number,
    height: number,
    attributes?: Values | null,
    isTransparent = false,
  ): Selection | null {
    if (width < 0 || height < 0) {
      return null;
    }

    const look = isTransparent ? { fill: 'transparent' } : { visibility: 'hidden' };
    const bound =
      group.child('v-bound') ??
      group.insert('rect', group.node.firstChild, { class: 'v-bound', ...look });
    return bound.attrs({ width, height, ...attributes });
  },
};

export default BoundUtil;
