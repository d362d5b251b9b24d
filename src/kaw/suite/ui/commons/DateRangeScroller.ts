/*
 * Keeps a date range together with its type and shows it as text in a label. The setDateRange
 * methods check their input and hand it to _setRange, which stores range and type and rewrites the
 * label. Buttons and keys end up in _scroll, which moves the range according to its type and fires
 * the change event. Setting a range from code fires no event.
 */
import Log from '../../../base/Log.ts';
import { Label } from '../../../m/Label.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import DateRangeScrollerRenderer from './DateRangeScrollerRenderer.ts';
import formatRange, {
  type DateFormatter,
  type DateRange,
  type RangeType,
} from './daterange/formatRange.ts';
import DateRangeUtils from './util/DateRangeUtils.ts';
import dates from './util/dates.ts';
import './library.ts';

const DAYS_OF_WEEK = 7;

interface WeekSettings {
  duration?: number | string;
  /** From 0, which is Sunday. */
  firstDayOfWeek?: number | string | null;
}

/** Shows a day, a week, a month, a year or some days, and goes to the next or the previous such range. */
export class DateRangeScroller extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.DateRangeScroller', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        aggregations: {
          _label: { type: 'kaw.m.Label', multiple: false, visibility: 'hidden' },
        },
        associations: {
          ariaDescribedBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaDescribedBy',
          },
        },
        events: { change: { parameters: { dateRange: { type: 'object' } } } },
      },
      renderer: DateRangeScrollerRenderer,
    });
  }

  constructor(...args: Arguments<DateRangeScroller>) {
    super(...args);
  }

  declare _sRangeType: RangeType;
  declare _oDateRange: DateRange;
  /** The days of a custom range. */
  declare _iCustomDuration: number;
  declare _oDateFormat: DateFormatter | undefined;
  declare _oDateRangeLabel: Label;

  // ranges

  /** The text of a range. */
  static getFormattedDate(type: RangeType, range: DateRange, formatter?: DateFormatter): string {
    return formatRange(type, range, formatter);
  }

  /** Logs an invalid one. */
  static isValidDuration(duration: unknown, maximum = Infinity): boolean {
    // Number.isFinite refuses text, even '5', so callers convert with wholeOf first. Zero,
    // negative numbers and anything above the maximum fail too.
    const isValid =
      Number.isFinite(duration) && Number(duration) >= 1 && Number(duration) <= maximum;
    if (!isValid) {
      Log.error(`DateRangeScroller duration value ='${duration}' is invalid.`);
    }
    return isValid;
  }

  static updateDateRangeValue(
    type: RangeType,
    range: DateRange,
    label: { setText(text: string): unknown },
    formatter?: DateFormatter,
  ): void {
    label.setText(DateRangeScroller.getFormattedDate(type, range, formatter));
  }

  static adjustRangeByStep(range: DateRange, days: number): void {
    DateRangeScroller.adjustDateByStep(range.startDate, days);
    DateRangeScroller.adjustDateByStep(range.endDate, days);
  }

  /**
   * Changes the given date in place, which the range ends and the callback of setDateRangeCustom
   * depend on.
   */
  static adjustDateByStep(date: Date, days: number): void {
    date.setTime(DateRangeUtils.incrementDateByIndex(date, days).getTime());
  }

  override init(): void {
    // The duration and the label have to exist before the first range is set, because _setRange
    // ends by writing to the label.
    this._iCustomDuration = 1;
    this._oDateRangeLabel = new Label(this.getId('dateRangeLabel'), { labelFor: this.getId() });
    this._oDateRangeLabel.addStyleClass('kawSuiteUiCommonsDateRangeScrollerLabel');
    this.setAggregation('_label', this._oDateRangeLabel, true);
    this.setDateRangeDay(new Date());
  }

  setDateRangeDay(date: Date): this {
    const { resetDateToStartOfDay, resetDateToEndOfDay } = DateRangeUtils;
    return this._setRange('day', date, resetDateToStartOfDay, resetDateToEndOfDay);
  }

  /** Fewer than seven days show the first ones of the week. */
  setDateRangeWeek(date: Date, settings?: WeekSettings): this {
    // Defaults replace only undefined. A firstDayOfWeek of null therefore gets to the check below,
    // which logs it and leaves the range as it was.
    const { duration = DAYS_OF_WEEK, firstDayOfWeek = 1 } = settings ?? {};
    const firstDay = wholeOf(firstDayOfWeek);
    if (typeof firstDay !== 'number' || !(firstDay >= 0 && firstDay <= 6)) {
      Log.error(
        `DateRangeScroller oSettings.firstDayOfWeek value ='${firstDayOfWeek}' is invalid.`,
      );
      return this;
    }
    const days = wholeOf(duration);
    // A bad duration is logged, whereas a bad date is ignored silently; in both cases the former
    // range stays.
    if (DateRangeUtils.isValidDate(date) && DateRangeScroller.isValidDuration(days, DAYS_OF_WEEK)) {
      const week = { iDuration: days as number, iFirstDayOfWeek: firstDay };
      this._setRange(
        'week',
        date,
        (start) => DateRangeUtils.resetDateToStartOfWeek(start, firstDay),
        (end) => DateRangeUtils.resetDateToEndOfWeek(end, week),
      );
    }
    return this;
  }

  setDateRangeMonth(date: Date): this {
    const { resetDateToStartOfMonth, resetDateToEndOfMonth } = DateRangeUtils;
    return this._setRange('month', date, resetDateToStartOfMonth, resetDateToEndOfMonth);
  }

  setDateRangeYear(date: Date): this {
    const { resetDateToStartOfYear, resetDateToEndOfYear } = DateRangeUtils;
    return this._setRange('year', date, resetDateToStartOfYear, resetDateToEndOfYear);
  }

  /** So many days from a date on; by default as many as last time. */
  setDateRangeCustom(date: Date, duration: number | string = this._iCustomDuration): this {
    const days = wholeOf(duration);
    if (DateRangeUtils.isValidDate(date) && DateRangeScroller.isValidDuration(days)) {
      // Stored before the range is set, because the callback reads it, and kept because _scroll
      // uses it as the step.
      this._iCustomDuration = days as number;
      this._setRange('custom', date, DateRangeUtils.resetDateToStartOfDay, (end) => {
        // The first day counts as well: a duration of 3 starting on the 10th adds 2 days and ends
        // with the 12th.
        DateRangeScroller.adjustDateByStep(end, this._iCustomDuration - 1);
        DateRangeUtils.resetDateToEndOfDay(end);
      });
    }
    return this;
  }

  getDateRange(): DateRange {
    // Scrolling changes the scroller's own dates in place, so callers get copies instead.
    const { startDate, endDate } = this._oDateRange;
    return { startDate: dates.copy(startDate), endDate: dates.copy(endDate) };
  }

  /** Writes all dates in place of the usual patterns. */
  setDateFormat(formatter?: DateFormatter): this {
    this._oDateFormat = formatter;
    this._showRange();
    return this;
  }

  onlocalizationChanged(): void {
    this._showRange();
  }

  /**
   * The common path of all range setters. An invalid date changes nothing, neither the range nor
   * the label.
   */
  private _setRange(
    type: RangeType,
    date: Date,
    toStart: (date: Date) => void,
    toEnd: (date: Date) => void,
  ): this {
    if (DateRangeUtils.isValidDate(date)) {
      // Two separate dates are needed, because toStart and toEnd each change the one they are
      // given.
      const range = { startDate: dates.inZone(date), endDate: dates.inZone(date) };
      toStart(range.startDate);
      toEnd(range.endDate);
      // Range and type belong together: the text and the scrolling step depend on both, so they
      // are replaced before anything is shown.
      this._oDateRange = range;
      this._sRangeType = type;
      this._showRange();
    }
    return this;
  }

  private _showRange(): void {
    const { _sRangeType, _oDateRange, _oDateRangeLabel, _oDateFormat } = this;
    DateRangeScroller.updateDateRangeValue(
      _sRangeType,
      _oDateRange,
      _oDateRangeLabel,
      _oDateFormat,
    );
  }

  // scrolling

  incrementDateRange(): this {
    return this._scroll(1);
  }

  decrementDateRange(): this {
    return this._scroll(-1);
  }

  /**
   * Moves by one range. Months and years vary in length, so they are built anew from the moved
   * start date; the other types keep their length, and both ends shift by the same number of days.
   */
  private _scroll(direction: 1 | -1): this {
    const { startDate } = this._oDateRange;
    switch (this._sRangeType) {
      case 'month':
        this.setDateRangeMonth(DateRangeUtils.incrementMonthByIndex(startDate, direction));
        break;
      case 'year':
        this.setDateRangeYear(DateRangeUtils.incrementMonthByIndex(startDate, 12 * direction));
        break;
      default: {
        // A week moves by seven days even if it shows fewer, so a five-day week keeps its first
        // weekday. A custom range moves by its whole duration: with 10 days, going back shifts
        // both ends by -10 and the ranges adjoin without overlapping.
        const steps = { day: 1, week: DAYS_OF_WEEK, custom: this._iCustomDuration };
        DateRangeScroller.adjustRangeByStep(this._oDateRange, direction * steps[this._sRangeType]);
        this._showRange();
      }
    }
    // Fired after the range has changed, so listeners that ask the scroller get the same dates as
    // in the event.
    this.fireChange({ dateRange: this.getDateRange() });
    return this;
  }

  override onclick(event: ControlEvent): void {
    if (event.target.id === this.getId('decrementScrollButton')) {
      this.decrementDateRange();
    } else if (event.target.id === this.getId('incrementScrollButton')) {
      this.incrementDateRange();
    }
    // Any click within the control, not just one on a button, puts the focus on the label area,
    // from where the keys work.
    this.getDomRef('labelarea')?.focus();
  }

  override onkawprevious(event: ControlEvent): void {
    // Keeps the browser from also doing what it usually does for this key.
    event.preventDefault();
    this.decrementDateRange();
  }

  override onkawnext(event: ControlEvent): void {
    event.preventDefault();
    this.incrementDateRange();
  }
}
export default DateRangeScroller;

/** The whole part of a number, which may be written as text; anything else as it is. */
function wholeOf(value: unknown): unknown {
  // Blank text is left alone, since Number would turn it into 0, which is a valid first day of the
  // week.
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  // '7.9' gives 7 and -1.5 gives -1, while 'abc' comes back unchanged, so that the callers' checks
  // refuse it and can log it as it was given.
  return Number.isFinite(number) ? Math.trunc(number as number) : value;
}
