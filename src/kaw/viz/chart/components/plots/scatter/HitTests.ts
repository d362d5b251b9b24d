import HitTestUtils, { type HitArea, type TimeSpan } from '../../util/HitTestUtils.ts';
import type ScatterPlot from '../ScatterPlot.ts';
import type { WrapperConfig } from '../types.ts';
import ScatterFeeds from './ScatterFeeds.ts';

const { inRange, intersects, isInCircle, screenRatio } = HitTestUtils;

/** Finds data points without the document. The answers ascend by the points' ids. */
const HitTests = {
  /** Markers are hit at their centres. A pointer's position has the plot's offset taken off already. */
  markers(plot: ScatterPlot, { left, top, width, height }: HitArea): WrapperConfig[] {
    if (width === undefined || height === undefined) {
      return where(plot, ({ data }) => {
        const [x, y] = data.translate;
        return isInCircle({ x, y }, { x: left, y: top });
      });
    }
    const visibleWidth = plot.getSize().width;
    const ratio = screenRatio(plot);
    const offset = plot.getOffset();

    return where(plot, ({ data }) => {
      const [x, y] = [data.translate[0] + offset.x, data.translate[1] + offset.y];
      const centre = { x: x * ratio, y: y * ratio, width: 0, height: 0 };
      return x >= 0 && x <= visibleWidth && intersects(centre, { x: left, y: top, width, height });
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
      return intersects({ x, y, width: 2 * radius, height: 2 * radius }, query);
    });
  },

  /** The ids of the points from one time to another. */
  timeRange(plot: ScatterPlot, { start = Number.NaN, end = Number.NaN }: TimeSpan): string[] {
    return where(plot, ({ rawData = {} }) =>
      inRange(ScatterFeeds.valueOf(rawData, 'timeAxis'), start, end),
    ).map(({ dataId }) => String(dataId));
  },
};

function where(plot: ScatterPlot, isHit: (config: WrapperConfig) => boolean): WrapperConfig[] {
  return [...plot._dataPointContext.values()].filter(isHit).sort((a, b) => a.dataId! - b.dataId!);
}

export default HitTests;
