/** What the processors of scales share about their settings. */
import FiscalUtil from '../common/util/FiscalUtil.ts';
import TimeUtil, { type TimeValue } from '../common/util/TimeUtil.ts';
import type PropertyManager from '../property/PropertyManager.ts';
import type { ScaleOptions } from './types.ts';

export interface TimeScaleSetting {
  feed: string;
  /** A time, or "auto". */
  start?: TimeValue | null;
  end?: TimeValue | null;
  allowEqual?: boolean;
}

const ScaleUtil = {
  /** Whether both are numbers or, being lists, hold numbers at some common position. */
  hasNoNullValue(a: unknown, b: unknown): boolean {
    if (Array.isArray(a) && Array.isArray(b)) {
      return a.some((entry, index) => ScaleUtil.hasNoNullValue(entry, b[index]));
    }
    return typeof a === 'number' && typeof b === 'number';
  },

  getScaleOfType<Setting extends { feed: string }>(
    settings: readonly (Setting | null | undefined)[] | null | undefined,
    feed: string,
  ): Setting | null {
    return settings?.find((setting) => setting?.feed === feed) ?? null;
  },

  /** The setting with its ends cut to the level of the data's times; an end without a time is "auto". */
  truncateScaleOption(
    { dataTimeLevel, showAsUTC }: Pick<ScaleOptions, 'dataTimeLevel' | 'showAsUTC'>,
    { feed, start, end }: TimeScaleSetting,
    properties: PropertyManager,
  ): TimeScaleSetting {
    const isFiscal = FiscalUtil.hasFiscalLevel(properties);
    const cut = (value: TimeValue | null | undefined) => {
      const time = TimeUtil.timeGiven(value, showAsUTC, isFiscal);
      return Number.isNaN(time)
        ? 'auto'
        : (TimeUtil.truncate(time, dataTimeLevel, showAsUTC, properties) ?? 'auto');
    };
    return { feed, start: cut(start), end: cut(end), allowEqual: true };
  },
};

export default ScaleUtil;
