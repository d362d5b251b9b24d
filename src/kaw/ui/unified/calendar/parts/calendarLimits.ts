/** The first and the last day of a calendar: twins, of which each yields to the other. */
import Log from '../../../../base/Log.ts';
import type { Calendar } from '../../Calendar.ts';
import type { DayDate } from '../../DayDate.ts';
import CalendarUtils from '../CalendarUtils.ts';

const LIMITS = {
  minDate: {
    field: '_oMinDate',
    other: 'maxDate',
    widest: CalendarUtils._minDate,
    // Takes the new limit, not the old one of the twin: with a maxDate of 31 March, a minDate of
    // 10 May moves maxDate to 31 May, so the month of the new limit stays selectable.
    repairOther: (day: DayDate) => day.endOfMonth(),
    warning: 'minDate > maxDate -> maxDate set to end of the month',
  },
  maxDate: {
    field: '_oMaxDate',
    other: 'minDate',
    widest: CalendarUtils._maxDate,
    repairOther: (day: DayDate) => day.startOfMonth(),
    warning: 'maxDate < minDate -> minDate set to begin of the month',
  },
} as const;

const calendarLimits = {
  set(calendar: Calendar, name: keyof typeof LIMITS, date: Date | null | undefined): void {
    const { field, other, widest, repairOther, warning } = LIMITS[name];
    const type = calendar._getPrimaryCalendarType();
    const day = date ? CalendarUtils._toCheckedDay(date, type) : widest(type);
    // Both halves are needed. Two empty dates compare as equal (undefined on both sides), and the
    // same date can still give another day, so only an unchanged property with an unchanged day
    // ends here.
    if (date?.getTime() === calendar.getProperty(name)?.getTime() && day.isSame(calendar[field])) {
      return;
    }

    // Stored before the comparison, which reads both fields and must see the new day.
    calendar[field] = day;
    if (calendar._oMaxDate.isBefore(calendar._oMinDate)) {
      Log.warning(warning, String(calendar));
      calendar[LIMITS[other].field] = repairOther(day);
      calendar.setProperty(other, repairOther(day).toLocalJSDate(), true);
    }
    // The property keeps what the caller gave, null included, while the field then has the widest
    // day.
    calendar.setProperty(name, date);
    keepFocusWithin(calendar);
  },
};

export default calendarLimits;

/**
 * Runs once both limits are in order, as clamping needs a minimum that isn't after the maximum.
 * Without a focused day nothing happens.
 */
function keepFocusWithin(calendar: Calendar): void {
  const focused = calendar._oFocusedDate;
  const allowed = focused?.clamp(calendar._oMinDate, calendar._oMaxDate);
  if (allowed && !allowed.isSame(focused)) {
    Log.warning(
      `focused date is not between [minDate - maxDate] -> refocus to the new max/min date: ${allowed}`,
      String(calendar),
    );
    calendar.displayDate(allowed.toLocalJSDate());
  }
}
