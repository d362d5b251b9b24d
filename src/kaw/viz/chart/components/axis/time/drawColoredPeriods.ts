import type Selection from '../../../../framework/common/svg/Selection.ts';
import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import ValueBasedColorRenderer from '../../renderers/ValueBasedColorRenderer.ts';
import type AxisCanvas from '../renderer/AxisCanvas.ts';
import type { TimeAxisContext } from './types.ts';

/** The times from the first to the last, both included. */
export interface ColorRange {
  start: number;
  end: number;
  color: string;
}

/** Replaces the segments under the axis line that take the colours of their data. Each covers whole periods. */
function drawColoredPeriods(
  group: Selection,
  ranges: readonly ColorRange[],
  { scale, levels, window: [from, to] }: TimeAxisContext,
  canvas: AxisCanvas,
): void {
  const half = TimeUtil.getPeriod(levels[0]) / 2;
  const distinct = new Map(ranges.map((range) => [Object.values(range).join(), range]));

  ValueBasedColorRenderer.cleanVBCAxisLines(group);
  for (const { start, end, color } of distinct.values()) {
    const left = Math.max(from, scale.scale(start - half));
    const right = Math.min(to, scale.scale(end + half));

    if (left < right) {
      ValueBasedColorRenderer.drawVBCAxis(group, left - from, right - from, color, canvas);
    }
  }
}

export default drawColoredPeriods;
