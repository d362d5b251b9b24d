import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import type { UniversalDate } from './UniversalDate.ts';

/** The calendar classes. Each registers itself when its module runs. */

const classes = new Map<CalendarType, typeof UniversalDate>();

const _Calendars = {
  /** The class of dates of a calendar; its module is loaded when nobody did so before. */
  get(calendarType: CalendarType): typeof UniversalDate {
    if (!classes.has(calendarType)) {
      kaw.ui.requireSync(`kaw/ui/core/date/${calendarType}`);
    }

    const calendarClass = classes.get(calendarType);
    if (!calendarClass) {
      throw new TypeError(`Load required calendar 'kaw/ui/core/date/${calendarType}' in advance`);
    }
    return calendarClass;
  },

  set(calendarType: CalendarType, calendarClass: typeof UniversalDate): void {
    classes.set(calendarType, calendarClass);
  },
};

export default _Calendars;
