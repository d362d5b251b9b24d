import type AxisFrame from '../../../chart/components/axis/renderer/AxisFrame.ts';
import Edges from '../../../chart/layout/Edges.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import AngledFrame from './AngledFrame.ts';
import type { AxisProperties } from './contract.ts';

const { CLASS } = Constants.CSS;
const { DOTTED, INCISED } = Constants.GRIDLINE_TYPE;
const INCISION_COLOR = '#ffffff';

export interface AxisLine {
  /** The class of the element that holds all. */
  name: string;
  /** Where the line begins and ends; none where only the ticks are shown. */
  ends: readonly number[] | null;
  ticks: readonly Tick[];
  color: string | undefined;
  width?: number;
}

export interface Tick {
  along: number;
  /** How far it reaches. */
  depth: number;
}

/** The lines of an axis. Where they are is said along the axis and as the depth from its line. */
const drawLines = {
  /** The axis line with its ticks. */
  axis(
    parent: Selection,
    frame: AxisFrame,
    { name, ends, ticks, color, width = 1 }: AxisLine,
  ): void {
    const group = parent.append('g', {
      class: name,
      stroke: color,
      'stroke-width': width,
      'shape-rendering': frame instanceof AngledFrame ? null : 'crispEdges',
    });

    if (ends) {
      // so that it meets those of the other axes
      const [first, last] = [Math.min(...ends) - width / 2, Math.max(...ends) + width / 2];
      group.append('line', frame.line(first, 0, last, 0));
    }
    for (const { along, depth } of ticks) {
      group.append('line', frame.line(along, 0, along, depth));
    }
  },

  /** Across the plot. The first and the last are shown only if the settings want them. */
  gridlines(
    parent: Selection,
    frame: AxisFrame,
    positions: readonly number[],
    { gridline = {}, shapeRendering = true }: AxisProperties,
  ): void {
    const { visible = true, disable, length = 0, type, color, size } = gridline;
    const { showFirstLine, showLastLine } = gridline;
    if (!visible || disable || length <= 0) {
      return;
    }

    const depths = Edges.isLeading(frame.position) ? [0, -length] : [-length, 0];
    const group = parent.append('g', { class: 'v-gridlines' });
    const draw = (name: string, at: number, stroke: string | undefined) =>
      group.append('line', {
        class: name,
        ...frame.line(at, depths[0], at, depths[1]),
        stroke,
        'stroke-width': size,
        'shape-rendering': shapeRendering ? 'crispEdges' : 'auto',
        'stroke-dasharray': type === DOTTED ? '3, 2' : null,
      });

    for (const at of positions.slice(showFirstLine ? 0 : 1, showLastLine ? undefined : -1)) {
      draw(CLASS.GRIDLINE, at, color);
      if (type === INCISED) {
        draw(CLASS.GRIDLINE_INCISED, frame.isVertical ? at + 1 : at - 1, INCISION_COLOR);
      }
    }
  },
};

export default drawLines;
