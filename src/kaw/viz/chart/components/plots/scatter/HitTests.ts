import Geometry from '../../../../../ui/dom/Geometry.ts';
import type { Box } from '../../contracts.ts';
import type { HitArea } from '../../decorator/HitTestCombDecorator.ts';
import type ScatterPlot from '../ScatterPlot.ts';
import type { WrapperConfig } from '../types.ts';
import ScatterFeeds from './ScatterFeeds.ts';

const REACH = 4;

/** Finds data points without the document. The answers ascend by the points' ids. */
const HitTests = {
  /** Markers are hit at their centres. A pointer's position has the plot's offset taken off already. */
  markers(plot: ScatterPlot, { left, top, width, height }: HitArea): WrapperConfig[] {
    if (width === undefined || height === undefined) {
      return where(plot, ({ data }) => {
        const [x, y] = data.translate;
        return Math.hypot(x - left, y - top) <= REACH;
      });
    }
    const visibleWidth = plot.getSize().width;
    const ratio = screenRatio(plot);
    const offset = plot.getOffset();

    return where(plot, ({ data }) => {
      const [x, y] = [data.translate[0] + offset.x, data.translate[1] + offset.y];
      const centre = { x: x * ratio, y: y * ratio, width: 0, height: 0 };
      return x >= 0 && x <= visibleWidth && meet(centre, { x: left, y: top, width, height });
    });
  },

  /** Bubbles are hit anywhere in their boxes. */
  bubbles(plot: ScatterPlot, { left, top, width = 0, height = 0 }: HitArea): WrapperConfig[] {
    const ratio = screenRatio(plot);
    const offset = plot.getOffset();
    const query = { x: left - offset.x, y: top - offset.y, width, height };

    return where(plot, ({ data: { translate }, graphic }) => {
      const radius = graphic.width / 2 + (graphic.borderWidth ?? 0);
      const [x, y] = translate.map((centre) => centre * ratio - radius);
      return meet({ x, y, width: 2 * radius, height: 2 * radius }, query);
    });
  },

  /** The ids of the points from one time to another. */
  timeRange(plot: ScatterPlot, { start, end }: { start: number; end: number }): string[] {
    return where(plot, ({ rawData = {} }) => {
      const time = ScatterFeeds.valueOf(rawData, 'timeAxis');
      return time >= start && time <= end;
    }).map(({ dataId }) => String(dataId));
  },
};

function where(plot: ScatterPlot, isHit: (config: WrapperConfig) => boolean): WrapperConfig[] {
  return [...plot._dataPointContext.values()].filter(isHit).sort((a, b) => a.dataId! - b.dataId!);
}

/** How much larger than its own size the plot is shown. */
function screenRatio(plot: ScatterPlot): number {
  const bound = plot._selection?.child('v-plot-bound');
  return (bound && Geometry.boxOf(bound.node).width / plot.getSize().width) || 1;
}

function meet(a: Box, b: Box): boolean {
  return (
    a.x <= b.x + b.width && b.x <= a.x + a.width && a.y <= b.y + b.height && b.y <= a.y + a.height
  );
}

export default HitTests;
