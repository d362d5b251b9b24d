import TimeUtil from '../../../framework/common/util/TimeUtil.ts';
import metrics from '../../layout/metrics.ts';
import TimeScaleUtil from '../../scales/TimeScaleUtil.ts';
import type BaseColumnPlot from './BaseColumnPlot.ts';
import type BasePlot from './BasePlot.ts';
import type { PointList } from './model/Series.ts';
import type { IndexRange, RawSeries } from './types.ts';

/** What a plot whose data has a time axis works out in the place of its categories. */

/** Two times. */
export interface TimeWindow {
  min: number;
  max: number;
}

const ALL_TIMES: TimeWindow = { min: Number.NEGATIVE_INFINITY, max: Number.POSITIVE_INFINITY };

const TimePlotHelper = {
  /** The finest level of the data, to which its times are cut. */
  getMinTimeLevel(plot: BasePlot): string {
    return plot._runtime.statusManager().get<string[] | undefined>('timeLevels')?.[0] ?? 'day';
  },

  /** How many units of that level lie between two values. */
  getStep(plot: BasePlot): number {
    return plot._properties.origin.get('timeAxis.step');
  },

  /** For how many values the axis has room; 0 without any time. */
  getPeriodCount(plot: BasePlot): number {
    const [start = 0, end = 0] = plot._data?.timeAxis?.scale.getDomain() ?? [];
    const period = TimeUtil.getPeriod(TimePlotHelper.getMinTimeLevel(plot));

    return Math.max(0, (end - start) / (period * TimePlotHelper.getStep(plot)));
  },

  /** The times in sight; all of them where the plot is not scrolled. */
  getVisibleRange(plot: BaseColumnPlot): TimeWindow {
    const scale = plot._data?.timeAxis?.scale;
    if (!scale || !plot._needLazyRender()) {
      return ALL_TIMES;
    }
    const timeAt = (pixels: number) => scale.invert(pixels / plot._realSize.width);
    return { min: timeAt(-plot._offset.x), max: timeAt(plot._visibleBound.x) };
  },

  /** The points within the window, and the nearest one on each side, to which a line may lead. */
  getDataPointRange(points: PointList, window: TimeWindow): IndexRange {
    const before = nearest(points, firstFrom(points, (time) => time >= window.min) - 1, -1);
    const after = nearest(
      points,
      firstFrom(points, (time) => time > window.max),
      1,
    );

    return { min: Math.max(before, 0), max: Math.min(after, points.length - 1) };
  },

  getMaxSeriesLength(all: RawSeries): number {
    return all.reduce((most, series) => Math.max(most, series?.length ?? 0), 0);
  },

  /** Whether that many points lie too close for markers. */
  isBigDensityMode(width: number, count: number): boolean {
    return width / count < metrics.LINE.CROWDED_BELOW;
  },
};

/** The index from which on all points have reached a time. They are in the order of time, with gaps. */
function firstFrom(points: PointList, isReached: (time: number) => boolean): number {
  let [low, high] = [0, points.length];

  while (low < high) {
    const middle = (low + high) >> 1;
    const index = nearest(points, middle, 1);

    if (index >= high || isReached(TimeScaleUtil.timeOf(points[index]?.getRawData()))) {
      high = middle;
    } else {
      low = index + 1;
    }
  }
  return low;
}

/** The index of the next point in a direction, or that just outside the list. */
function nearest(points: PointList, from: number, direction: 1 | -1): number {
  let index = from;
  while (index >= 0 && index < points.length && !points[index]) {
    index += direction;
  }
  return index;
}

export default TimePlotHelper;
