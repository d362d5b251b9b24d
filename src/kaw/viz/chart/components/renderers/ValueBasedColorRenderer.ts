/*
 * Appends coloured segments to an axis and removes them again by their shared class. Drawing never
 * replaces earlier segments, so a redraw into the same selection has to clean first.
 */
import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import metrics from '../../layout/metrics.ts';
import type AxisCanvas from '../axis/renderer/AxisCanvas.ts';

const { VBCLINE } = Constants.CSS.CLASS.AXIS;

/** The coloured segments under the line of a time axis, which mark colours that follow the values. */
const ValueBasedColorRenderer = {
  cleanVBCAxisLines(selection: Selection): void {
    for (const line of selection.selectAll(`.${VBCLINE}`)) {
      line.remove();
    }
  },

  drawVBCAxis(selection: Selection, x1: number, x2: number, color: string, canvas: AxisCanvas) {
    const width = metrics.AXIS.COLORED_SEGMENT_WIDTH;
    // A stroke spreads evenly about its centre, so half of both widths puts the segment's upper
    // edge half a line width down: widths 1 and 3 give 2, covering 0.5 to 3.5.
    const depth = (canvas.lineWidth() + width) / 2;

    return selection.append('line', {
      class: VBCLINE,
      'pointer-events': 'none',
      'shape-rendering': 'crispEdges',
      stroke: canvas.paint(color),
      'stroke-width': width,
      ...canvas.line(x1, depth, x2, depth),
    });
  },
};

export default ValueBasedColorRenderer;
