import Constants from '../Constants.ts';
import FiscalUtil from '../FiscalUtil.ts';
import type { FiscalSettings } from '../fiscal/fiscalSettings.ts';
import { Clock } from './Clock.ts';
import timeLevels, { type TimeUnit } from './timeLevels.ts';
import { Weeks } from './Weeks.ts';

const { FISCAL } = Constants;
const DAY = 86_400_000;

/**
 * How many units of a level start between two times, both included. The count is computed without
 * a walk, so there is nothing to remember from one chart to the next.
 */
function getTickCount(
  level: string,
  start: number,
  end: number,
  utc?: boolean,
  settings?: FiscalSettings,
): number {
  if (level === FISCAL.PERIOD) {
    return end - start + 1;
  }
  if (level === FISCAL.YEAR) {
    return FiscalUtil.getFiscalYearNumber(start, end, settings);
  }

  const unit = timeLevels.unitOf(level);
  const shift = new Clock(utc).wallTime(start) - start;
  if (!unit || !(new Date(start) <= new Date(end))) {
    return 0;
  }

  // a unit starts within the span whenever the index rises, from the moment before it on
  const indexOf = unitIndex(unit, start + shift, settings);
  return indexOf(end + shift) - indexOf(start + shift - 1);
}

/** Numbers the units of universal time in ascending order. */
function unitIndex(
  { kind, size }: TimeUnit,
  start: number,
  settings: FiscalSettings,
): (time: number) => number {
  const clock = new Clock(true);
  if (kind === 'months') {
    return (time) => Math.floor(clock.monthOf(time) / size);
  }
  if (kind === 'days' && size > 1) {
    const firstDay = Weeks.inForce(null, settings).startOf(clock.dayOf(start));
    return (time) => Math.floor((clock.dayOf(time) - firstDay) / size);
  }
  return (time) => Math.floor(time / (kind === 'days' ? DAY : size));
}

export default getTickCount;
