import type { SeriesItem } from '../../../../framework/chartmodel/types.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import TimeScaleUtil from '../../../scales/TimeScaleUtil.ts';
import type ValueScale from '../../../scales/ValueScale.ts';
import type { ChartData } from '../../../views/ChartData.ts';

export type ScatterFeed = 'timeAxis' | 'valueAxis' | 'valueAxis2';

const OVER_TIME = { x: 'timeAxis', y: 'valueAxis' } as const;
const OF_VALUES = { x: 'valueAxis', y: 'valueAxis2' } as const;

/** The two feeds by which scattered points are placed. */
const ScatterFeeds = {
  of(renderType: string | undefined): typeof OVER_TIME | typeof OF_VALUES {
    return renderType?.includes('timeseries') ? OVER_TIME : OF_VALUES;
  },

  scaleOf(data: ChartData | null, feed: ScatterFeed): ValueScale | undefined {
    return data?.[feed]?.scale;
  },

  /** A time is in milliseconds. Not a number where the item has none. */
  valueOf(item: SeriesItem, feed: ScatterFeed): number {
    const value = feed === 'timeAxis' ? TimeScaleUtil.timeOf(item) : item[feed];
    return NumberUtils.isNoValue(value) ? Number.NaN : Number(value);
  },
};

export default ScatterFeeds;
