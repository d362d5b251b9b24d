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
  textOf(date: DateTexts): string;
}

type DateTexts = Record<'minute' | 'hour' | 'day' | 'month' | 'year', string>;

const HOUR = 3_600_000;

/** By the unit of the scale. */
const units: readonly Unit[] = [
  {
    // a day on which the clock changes has more or fewer
    move: (date, count) => date.setTime(date.getTime() + count * HOUR),
    textOf: ({ day, month, year, hour, minute }) => `${day}/${month}/${year} ${hour}:${minute}`,
  },
  {
    move: (date, count) => date.setDate(date.getDate() + count),
    textOf: ({ day, month, year }) => `${day}/${month}/${year}`,
  },
  {
    move: (date, count) => date.setMonth(date.getMonth() + count),
    textOf: ({ month, year }) => `${month}/${year}`,
  },
  {
    move: (date, count) => date.setFullYear(date.getFullYear() + count),
    textOf: ({ year }) => year,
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
    return { value: date.getTime(), text: unit.textOf(textsOf(date)) };
  });
}

function textsOf(date: Date): DateTexts {
  const digits = (value: number, count = 2) => String(value).padStart(count, '0');
  return {
    minute: digits(date.getMinutes()),
    hour: digits(date.getHours()),
    day: digits(date.getDate()),
    month: digits(date.getMonth() + 1),
    year: digits(date.getFullYear(), 4),
  };
}

export default timeTicks;
