import TimeUtil from '../../framework/common/util/TimeUtil.ts';
import ValueDomains from './ValueDomains.ts';
import type { TimeUnit, ValueScale } from './ValueScale.ts';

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
    format: 'dd/mm/yyyy hh:mm',
    get: (date) => date.getHours(),
    set: (date, value) => date.setHours(value),
    floor() {},
    ordinal: (date) => date.getTime() / hour,
  },
  {
    below: 90 * day,
    format: 'dd/mm/yyyy',
    get: (date) => date.getDate(),
    set: (date, value) => date.setDate(value),
    floor: (date) => date.setHours(0),
    // by the calendar, since not every day has 24 hours
    ordinal: (date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / day,
  },
  {
    below: 1080 * day,
    format: 'mm/yyyy',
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
    format: 'yyyy',
    get: (date) => date.getFullYear(),
    set: (date, value) => date.setFullYear(value),
    floor(date) {
      date.setMonth(0, 1);
      date.setHours(0);
    },
    ordinal: (date) => date.getFullYear(),
  },
];

/**
 * Widens the free ends of a domain of times to whole hours, days, months or years, so that evenly
 * spaced ticks lie whole units apart. The scale learns the unit, the gap and the number of ticks.
 */
function perfectTimeTicks(scale: ValueScale, [min, max]: readonly number[]): void {
  const unit = units.find(({ below }) => max - min < below) ?? units[0];
  const [start, end] = [min, max].map((time) => {
    const date = TimeUtil.createDateInstance(time);
    date.setMinutes(0, 0, 0);
    unit.floor(date);
    return date;
  });
  unit.set(end, unit.get(end) + 1);

  const count = Math.round(unit.ordinal(end) - unit.ordinal(start));
  const rough = ValueDomains.getRoughTickNum(scale);
  const { extra, intervals } = rough > 2 ? divide(count, rough - 1) : { extra: 0, intervals: 1 };
  unit.set(end, unit.get(end) + extra);

  const [isMinFixed, isMaxFixed] = scale.getDomainFixed();
  scale.setDomain([isMinFixed ? min : start.getTime(), isMaxFixed ? max : end.getTime()]);
  scale.tickNum = Math.min(intervals + 1, rough);
  scale.timeUnitGap = (count + extra) / intervals;
  scale.timeUnit = unit;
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

export default perfectTimeTicks;
