import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import type { UniversalDate } from './UniversalDate.ts';

/** The calendar classes. Each registers itself when its module runs. */

const classes = new Map<CalendarType, typeof UniversalDate>();

const _Calendars = {
  /** The class of dates of a calendar; its module is loaded when nobody did so before. */
  get(calendarType: CalendarType): typeof UniversalDate {
    return classes.get(calendarType) ?? load(calendarType);
  },

  set(calendarType: CalendarType, calendarClass: typeof UniversalDate): void {
    classes.set(calendarType, calendarClass);
  },
};

function load(calendarType: CalendarType): typeof UniversalDate {
  const name = `kaw/ui/core/date/${calendarType}`;
  let cause: unknown;
  try {
    kaw.ui.requireSync(name);
  } catch (error) {
    cause = error;
  }

  const calendarClass = classes.get(calendarType);
  if (!calendarClass) {
    throw new TypeError(`Load required calendar '${name}' in advance`, { cause });
  }
  return calendarClass;
}

export default _Calendars;
