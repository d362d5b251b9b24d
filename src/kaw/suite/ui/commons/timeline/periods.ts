/** The periods by which a timeline groups and filters. All are those of the configured time zone. */
import { DateFormat } from '../../../../ui/core/format/DateFormat.ts';
import type { TimelineGroupType } from '../library.ts';
import dates from '../util/dates.ts';

/** What is no date is its own key and title. */
export interface TimelineGroup {
  key: unknown;
  title: unknown;
  date: unknown;
}

export interface DateBounds {
  min: Date;
  max: Date;
}

const DAY = 86_400_000;
const MONTHS_IN: Partial<Record<TimelineGroupType, number>> = { Year: 12, Quarter: 3, Month: 1 };

const GROUPS: Record<
  Exclude<TimelineGroupType, 'None'>,
  Record<'key' | 'title', (date: Date) => string>
> = {
  Year: { key: (date) => `${date.getFullYear()}`, title: (date) => format(date, 'y') },
  Quarter: {
    key: (date) => `${date.getFullYear()}-Q${Math.floor(date.getMonth() / 3) + 1}`,
    title: (date) => format(date, 'yQQQ'),
  },
  Month: { key: monthKey, title: (date) => format(date, 'yMMMM') },
  Week: {
    key: (date) => `${monthKey(date)}-W${weekday(date, 0).getDate()}`,
    title: (date) => [0, 6].map((day) => format(weekday(date, day), 'MMMMd')).join(' – '),
  },
  Day: {
    key: (date) => `${monthKey(date)}-${date.getDate()}`,
    title: (date) => format(date, 'yMMMMd'),
  },
};

const periods = {
  /** The title is formatted when it is read: most entries need only the key. */
  groupOf(value: unknown, type: TimelineGroupType): TimelineGroup {
    if (type === 'None' || !dates.isDate(value)) {
      return { key: value, title: value, date: value };
    }
    const { key, title } = GROUPS[type];
    const date = dates.inZone(value);
    return {
      key: key(date),
      date: value,
      get title() {
        return title(date);
      },
    };
  },

  /** The number of periods from the one date to the other. */
  count(type: TimelineGroupType | undefined, { min, max }: DateBounds): number {
    const months = type && MONTHS_IN[type];
    if (!months) {
      return type === 'Day' ? Math.round(Math.abs(max.getTime() - min.getTime()) / DAY) : 0;
    }
    const count = Math.floor(monthNumber(max) / months) - Math.floor(monthNumber(min) / months);
    return type === 'Month' ? Math.max(0, count) : count;
  },

  /**
   * The date so many periods later. Rounded up, it is the end of its period; rounded down, the start, but never one
   * before the given date.
   */
  add(
    type: TimelineGroupType | undefined,
    date: Date,
    offset: number,
    rounding?: 'up' | 'down',
  ): Date | undefined {
    const months = type && MONTHS_IN[type];
    if (!months && type !== 'Day') {
      return undefined;
    }
    const moved = months ? addMonths(date, months * offset) : addDays(date, offset);
    if (!rounding) {
      return moved;
    }

    // set on the moved date: a new one would take the years 0 to 99 for those of 1900
    const month = moved.getMonth() - (moved.getMonth() % (months || 1));
    const day = months ? 1 : moved.getDate();
    if (rounding === 'down') {
      moved.setMonth(month, day);
      moved.setHours(0, 0, 0, 0);
      return moved.getTime() > date.getTime() ? moved : date;
    }
    moved.setMonth(month + (months || 0), months ? 0 : day);
    moved.setHours(23, 59, 59, 999);
    return moved;
  },
};

export default periods;

function format(date: Date, skeleton: string): string {
  return DateFormat.getDateInstance({ format: skeleton, calendarType: 'Gregorian' }).format(date);
}

function monthKey(date: Date): string {
  return `${date.getFullYear()}-${date.getMonth() + 1}`;
}

function monthNumber(date: Date): number {
  const local = dates.inZone(date);
  return local.getFullYear() * 12 + local.getMonth();
}

/** Weeks start on Sunday, the day 0. */
function weekday(date: Date, day: number): Date {
  return addDays(date, day - date.getDay());
}

function addDays(date: Date, days: number): Date {
  const moved = dates.inZone(date);
  moved.setDate(moved.getDate() + days);
  return moved;
}

/** A day that the month lacks becomes its last. */
function addMonths(date: Date, months: number): Date {
  const moved = dates.inZone(date);
  const day = moved.getDate();
  moved.setMonth(moved.getMonth() + months + 1, 0);
  moved.setDate(Math.min(day, moved.getDate()));
  return moved;
}
