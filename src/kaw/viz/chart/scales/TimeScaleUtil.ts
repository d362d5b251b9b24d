import type { SeriesItem } from '../../framework/chartmodel/types.ts';
import DataUtils from '../../framework/common/util/DataUtils.ts';
import TimeUtil from '../../framework/common/util/TimeUtil.ts';
import type { TimeScaleSetting } from '../../framework/scale/ScaleUtil.ts';
import type { Point, Size } from '../components/contracts.ts';

/** The domains of time scales. */

export type TimeSpan = [start: number, end: number];

export interface DomainInfo {
  domain: TimeSpan;
  /** The first and the last time of the data; from infinity to minus infinity without any. */
  dataBound: TimeSpan;
  domainFixed: [start: boolean, end: boolean];
}

type Items = readonly (SeriesItem | null | undefined)[] | null | undefined;

const TimeScaleUtil = {
  /** The ends that the setting fixes count only while they leave a domain. */
  getDomainInfo(
    all: readonly Items[],
    setting?: Partial<TimeScaleSetting> | null,
    utc?: boolean,
    isFiscal?: boolean,
  ): DomainInfo {
    const dataBound = boundOf(all);
    const fixed = [setting?.start, setting?.end].map((end) =>
      TimeUtil.timeGiven(end, utc, isFiscal),
    );
    const [hasStart, hasEnd] = fixed.map((time) => !Number.isNaN(time));
    const [start, end] = [hasStart ? fixed[0] : dataBound[0], hasEnd ? fixed[1] : dataBound[1]];

    return start < end || (setting?.allowEqual && start === end)
      ? { domain: [start, end], dataBound, domainFixed: [hasStart, hasEnd] }
      : { domain: [...dataBound], dataBound, domainFixed: [false, false] };
  },

  /** NaN for an item without one. */
  timeOf(item: SeriesItem | null | undefined): number {
    return Number(DataUtils.getDimensionParsedValue(item?.timeAxis?.[0]) ?? Number.NaN);
  },

  /** The part of the domain that a scrolled plot shows: whole milliseconds, or whole fiscal periods. */
  getTimeAxisDomain(
    size: Size,
    offset: Partial<Point>,
    realSize: Size,
    [start, end]: readonly number[],
    isHorizontal = false,
    isFiscal = false,
  ): TimeSpan {
    const [key, side] = isHorizontal ? (['y', 'height'] as const) : (['x', 'width'] as const);
    if (!(realSize[side] > 0)) {
      return [start, end];
    }
    const [from, to] = [0, size[side]].map(
      (edge) => start + ((edge - (offset[key] ?? 0)) / realSize[side]) * (end - start),
    );
    return isFiscal ? [Math.ceil(from), Math.floor(to)] : [Math.round(from), Math.round(to)];
  },
};

function boundOf(all: readonly Items[]): TimeSpan {
  let [first, last] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY];

  for (const items of all) {
    for (const item of items ?? []) {
      const time = TimeScaleUtil.timeOf(item);
      if (!Number.isNaN(time)) {
        [first, last] = [Math.min(first, time), Math.max(last, time)];
      }
    }
  }
  return [first, last];
}

export default TimeScaleUtil;
