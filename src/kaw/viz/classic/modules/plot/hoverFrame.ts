/*
 * Outlines a box with four separate lines in one group directly under the plot, and takes that
 * group away again. A later call moves the lines to the new box.
 */
import type { Box } from '../../../chart/components/contracts.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';

const FRAME = 'v-element';

/** The frame around the rectangle under the pointer, which its neighbours can't cover. */
const hoverFrame = {
  show(plot: NodeSelection, { x, y, width, height }: Box): void {
    const [right, bottom] = [x + width, y + height];
    const lines = [
      { name: 'HLLeft', ends: [x, y, x, bottom] },
      { name: 'HLRight', ends: [right, y, right, bottom] },
      { name: 'HLTop', ends: [x, y, right, y] },
      { name: 'HLBottom', ends: [x, bottom, right, bottom] },
    ];

    // Without `pointer-events: none` the lines would catch the pointer at the edges of the very
    // rectangle they surround.
    plot
      .selectAll(`:scope > .${FRAME}`)
      .join('g', [null], { class: FRAME, 'pointer-events': 'none' })
      .selectAll('line')
      .join('line', lines, { stroke: '#6c6c6c', 'shape-rendering': 'crispEdges' })
      .attr('class', ({ name }) => name)
      .attr('x1', ({ ends }) => ends[0])
      .attr('y1', ({ ends }) => ends[1])
      .attr('x2', ({ ends }) => ends[2])
      .attr('y2', ({ ends }) => ends[3]);
  },

  // Null is accepted, and then nothing happens.
  hide(plot: NodeSelection | null): void {
    plot?.selectAll(`:scope > .${FRAME}`).remove();
  },
};

export default hoverFrame;
