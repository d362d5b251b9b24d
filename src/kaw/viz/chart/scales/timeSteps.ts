import TimeUtil from '../../framework/common/util/TimeUtil.ts';
import type { TimeUnit } from './ValueScale.ts';

interface Unit extends TimeUnit {
  /** It serves the spans that are shorter. */
  below: number;
  /** Moves a whole hour to the start of its unit. */
  floor(date: Date): void;
  /** A number that rises by one from the start of one unit to that of the next. */
  ordinal(date: Date): number;
}

const hour = 3_600_000;
const day = 24 * hour;

const units: Unit[] = [
  {
    below: 3 * day,
    precision: 'minute',
    get: (date) => date.getHours(),
    set: (date, value) => date.setHours(value),
    floor() {},
    ordinal: (date) => date.getTime() / hour,
  },
  {
    below: 90 * day,
    precision: 'day',
    get: (date) => date.getDate(),
    set: (date, value) => date.setDate(value),
    floor: (date) => date.setHours(0),
    // by the calendar, since not every day has 24 hours
    ordinal: (date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / day,
  },
  {
    below: 1080 * day,
    precision: 'month',
    get: (date) => date.getMonth(),
    set: (date, value) => date.setMonth(value),
    floor(date) {
      date.setDate(1);
      date.setHours(0);
    },
    ordinal: (date) => 12 * date.getFullYear() + date.getMonth(),
  },
  {
    below: Number.POSITIVE_INFINITY,
    precision: 'year',
    get: (date) => date.getFullYear(),
    set: (date, value) => date.setFullYear(value),
    floor(date) {
      date.setMonth(0, 1);
      date.setHours(0);
    },
    ordinal: (date) => date.getFullYear(),
  },
];

/** Times that lie whole units apart, with so many steps of `gap` units between them. */
export interface TimeSteps {
  start: number;
  end: number;
  unit: TimeUnit;
  /** Hours, days, months or years. */
  unitIndex: 0 | 1 | 2 | 3;
  intervals: number;
  gap: number;
}

/**
 * Widens a span of times to whole hours, days, months or years, and parts it evenly into at most that
 * many intervals. With one interval the span is not widened for that.
 */
function timeSteps([min, max]: readonly number[], most: number): TimeSteps {
  const unit = units.find(({ below }) => max - min < below) ?? units[0];
  const [start, end] = [min, max].map((time) => {
    const date = TimeUtil.createDateInstance(time);
    date.setMinutes(0, 0, 0);
    unit.floor(date);
    return date;
  });
  unit.set(end, unit.get(end) + 1);

  const count = Math.round(unit.ordinal(end) - unit.ordinal(start));
  const { extra, intervals } = most > 1 ? divide(count, most) : { extra: 0, intervals: 1 };
  unit.set(end, unit.get(end) + extra);

  return {
    start: start.getTime(),
    end: end.getTime(),
    unit,
    unitIndex: units.indexOf(unit) as TimeSteps['unitIndex'],
    intervals,
    gap: (count + extra) / intervals,
  };
}

/** The fewest extra units that let the count be divided, into as many intervals as may be. */
function divide(count: number, most: number): { extra: number; intervals: number } {
  // of two consecutive counts one is even, so the search ends at one extra unit
  for (let extra = 0; ; extra++) {
    for (let intervals = most; intervals >= 2; intervals--) {
      if (!((count + extra) % intervals)) {
        return { extra, intervals };
      }
    }
  }
}

export default timeSteps;
