import type { Value } from '../../../framework/common/svg/Selection.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';

const BoundUtil = {
  /**
   * Gives an element an extent of its own, whatever is drawn in it: a rectangle at its start, which is
   * hidden or, to catch the pointer, transparent. There is only ever one.
   */
  drawBound(
    selection: NodeSelection,
    width: number,
    height: number,
    attributes?: Readonly<Record<string, Value>> | null,
    transparent?: boolean,
  ): void {
    if (width < 0 || height < 0) {
      return;
    }

    let bound = selection.select('.v-bound');
    if (bound.isEmpty()) {
      const look = transparent ? { fill: 'transparent' } : { visibility: 'hidden' };
      bound = selection.insert('rect', ':first-child', { class: 'v-bound', ...look });
    }
    for (const [name, value] of Object.entries({ width, height, ...attributes })) {
      bound.attr(name, value);
    }
  },
};

export default BoundUtil;
