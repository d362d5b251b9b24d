/** Gives bindings the first and the last moment of a named range: `dateRange.start('lastDays', 7)`. */
import type { UniversalDate } from '../../core/date/UniversalDate.ts';
import cardLog from '../util/cardLog.ts';

type Ranges = Record<string, (value: number) => UniversalDate[]>;

const DateRange = {
  start(type: string, value?: number): Date | null {
    return rangeOf(type, value)?.[0].getJSDate() ?? null;
  },

  end(type: string, value?: number): Date | null {
    return rangeOf(type, value)?.[1].getJSDate() ?? null;
  },
};

function rangeOf(type: string, value = 0): UniversalDate[] | undefined {
  // every card offers this feature, and few need calendars
  const ranges: Ranges = kaw.ui.requireSync('kaw/ui/core/date/UniversalDateUtils').ranges;
  if (!Object.hasOwn(ranges, type)) {
    cardLog.error(`The requested date range type '${type}' is not found`);
    return undefined;
  }
  return ranges[type](value);
}

export default DateRange;
