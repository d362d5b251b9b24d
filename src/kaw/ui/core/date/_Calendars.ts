import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import Log from '../../../base/Log.ts';
import type { UniversalDate } from './UniversalDate.ts';

/** The calendar classes. Each registers itself when its module runs. */

const classes = new Map<CalendarType, typeof UniversalDate>();

const _Calendars = {
  /** The class of dates of a calendar; its module is loaded when nobody did so before. */
  get(calendarType: CalendarType): typeof UniversalDate {
    const calendarClass = classes.get(calendarType) ?? load(calendarType);
    if (!calendarClass) {
      throw new TypeError(`Load required calendar 'kaw/ui/core/date/${calendarType}' in advance`);
    }
    return calendarClass;
  },

  set(calendarType: CalendarType, calendarClass: typeof UniversalDate): void {
    classes.set(calendarType, calendarClass);
  },
};

function load(calendarType: CalendarType): typeof UniversalDate | undefined {
  try {
    kaw.ui.requireSync(`kaw/ui/core/date/${calendarType}`);
  } catch (error) {
    Log.error(`Calendar ${calendarType} can't be loaded`, error, 'kaw.ui.core.date._Calendars');
  }
  return classes.get(calendarType);
}

export default _Calendars;
