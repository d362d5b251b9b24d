import TimeScaleUtil from '../../scales/TimeScaleUtil.ts';
import type BasePlot from '../plots/BasePlot.ts';
import type { TimeSpan } from '../util/HitTestUtils.ts';

/** Finds the bullets of a plot over time. */
const HitTestBulletDecorator = {
  /** The ids of those within the times whose actual value is on the axis; null without any end. */
  hitTestForRangeSelection(plot: BasePlot, range: TimeSpan): string[] | null {
    if (range.start === undefined && range.end === undefined) {
      return null;
    }
    const { start = Number.NEGATIVE_INFINITY, end = Number.POSITIVE_INFINITY } = range;
    const { series = [], actualValues } = plot._data ?? {};
    const [low = 0, high = 0] = actualValues?.scale.getDomain() ?? [];

    return series.flat().flatMap((item) => {
      const [time, value] = [TimeScaleUtil.timeOf(item), Number(item?.actualValues ?? Number.NaN)];
      return item?.dp && time >= start && time <= end && value >= low && value <= high
        ? String(item.dp.id)
        : [];
    });
  },
};

export default HitTestBulletDecorator;
