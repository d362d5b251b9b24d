import shortTime, { type TimeUnitName } from '../../../framework/common/format/shortTime.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import createDateInstance from '../../../framework/common/util/createDateInstance.ts';
import type { TimeScale } from '../../svg/continuousScale.ts';
import type { AxisTick } from './contract.ts';

interface UserTick {
  value: unknown;
  text?: string | null;
}

interface Unit {
  move(date: Date, count: number): void;
  precision: TimeUnitName;
}

const HOUR = 3_600_000;

/** By the unit of the scale. */
const units: readonly Unit[] = [
  {
    // a day on which the clock changes has more or fewer
    move: (date, count) => date.setTime(date.getTime() + count * HOUR),
    precision: 'minute',
  },
  {
    move: (date, count) => date.setDate(date.getDate() + count),
    precision: 'day',
  },
  {
    move: (date, count) => date.setMonth(date.getMonth() + count),
    precision: 'month',
  },
  {
    move: (date, count) => date.setFullYear(date.getFullYear() + count),
    precision: 'year',
  },
];

/** The ticks that the user has chosen, or else those for which the domain has been widened. */
function timeTicks(scale: TimeScale): AxisTick[] {
  if (scale.userTicks) {
    return (scale.userTicks as UserTick[]).map(({ value, text }) => ({
      value: Number(value),
      text: text ?? LangManager.get('IDS_ISNOVALUE'),
    }));
  }

  const { timeUnit, timeUnitGap = 1, tickNum = 0 } = scale;
  const unit = units[timeUnit ?? -1];
  return Array.from({ length: unit ? tickNum : 0 }, (_, index) => {
    const date = createDateInstance(scale.domain()[0]);
    unit.move(date, index * timeUnitGap);
    return { value: date.getTime(), text: shortTime(date.getTime(), unit.precision) };
  });
}

export default timeTicks;
