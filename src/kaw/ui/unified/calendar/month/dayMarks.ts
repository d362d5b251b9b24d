/** What the special and the disabled dates of a month say of a day. */
import type { DateRangeItem } from '../../DateRangeItem.ts';
import { DayDate } from '../../DayDate.ts';
import type { CalendarDayType } from '../../library.ts';
import type { SpecialDateItem } from '../../SpecialDateItem.ts';
import CalendarUtils from '../CalendarUtils.ts';

export interface DayType {
  type: CalendarDayType;
  secondaryType: CalendarDayType;
  tooltip: string | null | undefined;
  color?: string | null;
}

const dayMarks = {
  /** At most the first ordinary type and the first mark as non-working, in the order of the items. */
  typesOf(day: DayDate, items: SpecialDateItem[]): DayType[] {
    const found = new Map<boolean, DayType>();
    for (const item of items) {
      const { start, end = start } = item._getDays();
      const isNonWorking = item.getType() === 'NonWorking';
      if (start && end && !CalendarUtils._isOutside(day, start, end) && !found.has(isNonWorking)) {
        found.set(isNonWorking, {
          type: item.getType(),
          secondaryType: item.getSecondaryType(),
          tooltip: item.getTooltip_AsString(),
          ...(!isNonWorking && { color: item.getColor() }),
        });
      }
    }
    return [...found.values()];
  },

  /** A range disables the days between its ends; one without a start begins in 1970. */
  isDisabled(day: DayDate, items: DateRangeItem[]): boolean {
    return items.some((item) => {
      const { start = new DayDate(1970, 0, 1, 'Gregorian'), end } = item._getDays();
      return end ? CalendarUtils._isBetween(day, start, end) : day.isSame(start);
    });
  },
};

export default dayMarks;
