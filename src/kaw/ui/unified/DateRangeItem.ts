import './library.ts';
import Localization from '../../base/i18n/Localization.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Element } from '../core/Element.ts';
import CalendarUtils from './calendar/CalendarUtils.ts';
import { DayDate } from './DayDate.ts';

export interface DayRange {
  readonly start?: DayDate | undefined;
  readonly end?: DayDate | undefined;
}

/** A day, or the days from one to another, as a calendar selects or disables them. */
export class DateRangeItem extends Element {
  static {
    declareClass(this, 'kaw.ui.unified.DateRangeItem', {
      metadata: {
        library: 'kaw.ui.unified',
        properties: {
          startDate: { type: 'object', defaultValue: null },
          /** Absent for a single day. */
          endDate: { type: 'object', defaultValue: null },
        },
      },
    });
  }

  declare _known: { key: string; days: DayRange } | undefined;

  constructor(...args: Arguments<DateRangeItem>) {
    super(...args);
  }

  getStartDate(): Date | null {
    return this.getProperty('startDate');
  }

  /** Throws for what is no date of the years 1 to 9999. */
  setStartDate(date: Date | null | undefined): this {
    return this.setProperty('startDate', checked(date));
  }

  getEndDate(): Date | null {
    return this.getProperty('endDate');
  }

  setEndDate(date: Date | null | undefined): this {
    return this.setProperty('endDate', checked(date));
  }

  /** Gregorian days, which callers leave as they are: every cell of a month asks for them. */
  _getDays(): DayRange {
    const dates = [this.getStartDate(), this.getEndDate()];
    const key = `${dates[0]?.getTime()} ${dates[1]?.getTime()} ${Localization.getTimezone()}`;
    if (this._known?.key !== key) {
      const [start, end] = dates.map((date) =>
        date ? DayDate.fromLocalJSDate(date, 'Gregorian') : undefined,
      );
      this._known = { key, days: { start, end } };
    }
    return this._known.days;
  }

  /** Renders nothing: the view that selects knows what has to follow. */
  _setDays(start: DayDate | undefined, end?: DayDate): this {
    this.setProperty('startDate', start?.toLocalJSDate(), true);
    return this.setProperty('endDate', end?.toLocalJSDate(), true);
  }

  /** The start of an interval that still waits for its end. */
  _getOpenStart(): DayDate | undefined {
    const { start, end } = this._getDays();
    return end ? undefined : start;
  }

  /** The first pick begins an interval, the second ends it on either side, the third begins anew. */
  _pickForInterval(day: DayDate): void {
    const start = this._getOpenStart();
    if (start) {
      this._setDays(...CalendarUtils._inOrder(start, day));
    } else {
      this._setDays(day);
    }
  }
}

export default DateRangeItem;

function checked(date: Date | null | undefined): Date | null | undefined {
  if (date) {
    CalendarUtils._toCheckedDay(date, 'Gregorian');
  }
  return date;
}
