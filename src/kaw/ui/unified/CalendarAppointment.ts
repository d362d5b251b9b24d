import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { DateFormat } from '../core/format/DateFormat.ts';
import { DayDate } from './DayDate.ts';
import getText from './getText.ts';
import { SpecialDateItem } from './SpecialDateItem.ts';

/** Something that takes place from one time to another. Whoever lists appointments draws them. */
export class CalendarAppointment extends SpecialDateItem {
  static {
    declareClass(this, 'kaw.ui.unified.CalendarAppointment', {
      metadata: {
        library: 'kaw.ui.unified',
        properties: {
          title: { type: 'string', defaultValue: '' },
          text: { type: 'string', defaultValue: '' },
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          selected: { type: 'boolean', defaultValue: false },
        },
      },
    });
  }

  constructor(...args: Arguments<CalendarAppointment>) {
    super(...args);
  }

  /**
   * In milliseconds. One without an end takes no time, but for one that is given as a day alone: that begins at midnight,
   * and takes all day. One without a start has no span.
   */
  _getSpan(): { start: number; end: number } | undefined {
    const start = this.getStartDate();
    if (!start) {
      return undefined;
    }
    const end = this.getEndDate() ?? start;
    const day = DayDate.fromLocalJSDate(start);
    const isDay = +end === +start && +start === +day.toLocalJSDate();
    return { start: +start, end: isDay ? +day.plusDays(1).toLocalJSDate() : +end };
  }

  /** The times at which it begins and ends within the day of the date. */
  _getDateRangeIntersectionText(date: Date, use12Hours = false): { start: string; end: string } {
    const span = this._getSpan();
    if (!span) {
      return { start: '', end: '' };
    }
    const day = DayDate.fromLocalJSDate(date);
    const start = Math.max(span.start, +day.toLocalJSDate());
    const dayEnd = +day.plusDays(1).toLocalJSDate();
    if (start === +day.toLocalJSDate() && span.end >= dayEnd) {
      return { start: getText('APPOINTMENT_ALL_DAY'), end: '' };
    }

    const format = DateFormat.getTimeInstance({ pattern: use12Hours ? 'h:mm a' : 'HH:mm' });
    return {
      start: format.format(new Date(start)),
      end: this.getEndDate() ? format.format(new Date(Math.min(span.end, dayEnd))) : '',
    };
  }
}

export default CalendarAppointment;
