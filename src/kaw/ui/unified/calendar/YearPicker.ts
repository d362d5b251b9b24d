/*
 * Shows a page of items, each starting on the first day of a year, and turns that page by method
 * or by key. The page is not stored: it is worked out from the hidden middle date, the number of
 * items and the years per item, then moved within the limits. Focus is a position on the page, not
 * a date, so whatever moves the middle date must also settle the position. Subclasses change the
 * scale by overriding the years per item.
 */
import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { ZT5Date } from '../../core/date/ZT5Date.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import { DayDate } from '../DayDate.ts';
import arrowOf from './arrowOf.ts';
import CalendarUtils from './CalendarUtils.ts';
import dayTexts, { type DaySpan } from './dayTexts.ts';
import { Picker, type PickerItem } from './Picker.ts';

/** A page of years to pick from, built around a middle year. */
export class YearPicker extends Picker {
  static {
    declareClass(this, 'kaw.ui.unified.calendar.YearPicker', {
      metadata: {
        library: 'kaw.ui.unified',
        properties: {
          date: { type: 'object', defaultValue: null },
          /** That of the date, in the primary calendar. */
          year: { type: 'int', defaultValue: 2000 },
          /** How many items a page has. */
          years: { type: 'int', defaultValue: 20 },
          /** 0 puts all in one row. */
          columns: { type: 'int', defaultValue: 4 },
          _middleDate: { type: 'object', defaultValue: null, visibility: 'hidden' },
        },
        events: {
          /** A key has turned the page. */
          pageChange: {},
        },
      },
    });
  }

  /** The position of the item that has the focus; without it, that of the middle year. */
  declare _focusPosition: number | undefined;

  constructor(...args: Arguments<YearPicker>) {
    super(...args);
  }

  override init(): void {
    super.init();
    // Besides the default date this sets the middle date, from which the page and the focus
    // position are calculated.
    this.setDate(DayDate.today('Gregorian').inYear(2000).toLocalJSDate());
  }

  /** The stored date itself. A change of it leaves the page as it is. */
  getDate(): Date {
    return this.getProperty('date');
  }

  /** Shows the page around its year. Throws for what is no date of the years 1 to 9999. */
  setDate(date: Date): this {
    const day = CalendarUtils._toCheckedDay(date, this._getPrimaryCalendarType());
    // An old position would point into the former page; once cleared, the focus falls back to the
    // middle year.
    this._focusPosition = undefined;
    this.setProperty('date', ZT5Date.getInstance(date)).setProperty('year', day.getYear());
    return this.setProperty('_middleDate', day.startOfYear());
  }

  /** Selects the year and shows its page, unless an interval is being picked. */
  setYear(year: number | null | undefined): this {
    const value: number = this.validateProperty('year', year);
    // While an interval is picked only the property changes; the date, the page and the selection
    // stay.
    if (this.getIntervalSelection()) {
      return this.setProperty('year', value);
    }
    const first = this._startOf(value);
    this.setDate(first.toLocalJSDate())._select(first);
    return this;
  }

  override setPrimaryCalendarType(calendarType: CalendarType | null | undefined): this {
    const former = this._getPrimaryCalendarType();
    super.setPrimaryCalendarType(calendarType);
    if (former !== this._getPrimaryCalendarType()) {
      // The same date can fall in another year of the new calendar, so the year and the middle
      // date are derived again.
      this.setDate(this.getDate());
    }
    // each item has two lines then
    return this.getSecondaryCalendarType() ? this.setColumns(2).setYears(8) : this;
  }

  nextPage(): this {
    // The focus keeps its place: with 1995 at position 5 of a page from 1990, the next page starts
    // at 2010 and has 2015 there. No event is fired, unlike for keys.
    this._updatePage(true, this._getFocusPosition(), false);
    return this;
  }

  previousPage(): this {
    this._updatePage(false, this._getFocusPosition(), false);
    return this;
  }

  getFirstRenderedDate(): Date {
    return this._getPage().start.toLocalJSDate();
  }

  override _handleBorderReached(event: ControlEvent): void {
    const arrow = arrowOf(event);
    if (!arrow) {
      return;
    }
    const count = this.getYears();
    const columns = this.getColumns() || count;
    const position = this._getFocusPosition();
    const isForward = arrow.direction > 0;
    const atBorder = isForward ? 0 : count - 1;
    // Moving by row keeps the column. With 20 items in 4 columns, down from position 18 leads to
    // 18 - 16 = 2 on the next page, and up from 2 leads back to 18. A single row has no column to
    // keep, so its border item is taken.
    const inColumn = columns < count ? position - arrow.direction * (count - columns) : atBorder;
    this._updatePage(isForward, { item: atBorder, row: inColumn, page: position }[arrow.by], true);
  }

  /** A page that would pass a limit ends there, and the position follows its item. */
  _updatePage(isForward: boolean, position: number, fires: boolean): void {
    const step = this._getYearsPerItem();
    const length = this.getYears() * step;
    const current = this._getPage().start.getYear();
    const wanted = current + (isForward ? length : -length);
    // With a last year of 9999 and 20 single years, a page from 9970 wants 9990 but gets 9980,
    // which still fills the page.
    const first = isForward
      ? Math.min(wanted, this._oMaxDate.getYear() - length + 1)
      : Math.max(wanted, this._oMinDate.getYear());
    // The page already stands at the limit, so neither the position nor the page changes and no
    // event is fired.
    if (isForward ? first <= current : first >= current) {
      return;
    }
    // The page start is found by subtracting the same number of years again, so both places must
    // use the same offset.
    this.setProperty('_middleDate', this._startOf(first + this._getYearsBeforeMiddle()));
    // Adds the items by which the page fell short. In the case of 9980 instead of 9990, position 2
    // becomes 12, which is still 9992. A result outside the page is brought back when the position
    // is read.
    this._focusPosition = position + Math.round((wanted - first) / step);
    if (fires) {
      this.firePageChange();
    }
  }

  /** The first day of a page, moved within the limits. A picker with a last year leaves it alone. */
  _checkFirstDate(first: DayDate): DayDate {
    const hasOwnMax = this._oMaxDate.getYear() !== this._getSupportedYears()[1];
    return hasOwnMax
      ? first
      : this._fitPage(first.getYear(), this._oMinDate.getYear(), this._oMaxDate.getYear());
  }

  /** The first and the last day of the page. */
  _getPage(): DaySpan {
    const middle = this._toDay(this.getProperty('_middleDate'));
    // A middle year of 2000 with 20 single years gives a page from 1990 to the last day of 2009.
    const first = this._checkFirstDate(middle.startOfYear(-this._getYearsBeforeMiddle()));
    // The second fitting also holds a page that the check left alone within the years the calendar
    // supports.
    const start = this._fitPage(first.getYear(), ...this._getSupportedYears());
    return {
      start,
      end: start.startOfYear(this.getYears() * this._getYearsPerItem()).plusDays(-1),
    };
  }

  _getDate(): DayDate {
    return this._toDay(this.getDate()).startOfYear();
  }

  _getDisplayedSecondaryDates(first: DayDate): DaySpan {
    return dayTexts.inCalendar(this._getSpanOf(first), this._getSecondaryCalendarType());
  }

  _getYearsPerItem(): number {
    return 1;
  }

  override _getItemDays(): DayDate[] {
    const { start } = this._getPage();
    const step = this._getYearsPerItem();
    return Array.from({ length: this.getYears() }, (_, index) => start.startOfYear(index * step));
  }

  override _getSpanOf(day: DayDate): DaySpan {
    // The end is the day before the next item starts, so neighbouring items neither overlap nor
    // leave a gap.
    return { start: day.startOfYear(), end: day.startOfYear(this._getYearsPerItem()).plusDays(-1) };
  }

  override _isEnabled(first: DayDate): boolean {
    // An item that lies only partly within the limits can still be picked: with a maximum in 1995,
    // a range from 1990 to 2009 is enabled.
    return !first.isAfter(this._oMaxDate) && !this._getSpanOf(first).end.isBefore(this._oMinDate);
  }

  override _describeItem(first: DayDate): PickerItem {
    return {
      text: dayTexts.year(first),
      secondaryText: this._getSecondaryCalendarType()
        ? dayTexts.years(this._getDisplayedSecondaryDates(first))
        : undefined,
      attributes: { 'data-kaw-year-start': first.toKey() },
    };
  }

  override _describeGrid() {
    const columns = this.getColumns();
    return { styleClass: 'kawUiCalYearPicker', textKey: 'CALENDAR_YEAR_PICKER', columns };
  }

  override _getFocusPosition(): number {
    const middle = this._toDay(this.getProperty('_middleDate'));
    const years = middle.getYear() - this._getPage().start.getYear();
    // Page start 1990 and middle year 2000 give position 10. With 20 years per item, 80 years
    // before the middle give position 4.
    const position = this._focusPosition ?? Math.floor(years / this._getYearsPerItem());
    // The number of items may have shrunk since the position was stored, and a page turn can store
    // one outside the page.
    return Math.min(Math.max(position, 0), this.getYears() - 1);
  }

  override _setFocusPosition(position: number): void {
    this._focusPosition = position;
  }

  override _takeValue(first: DayDate): void {
    // Goes past setDate, so that picking an item changes neither the page nor the focus position.
    this.setProperty('date', first.toLocalJSDate(), true).setProperty(
      'year',
      first.getYear(),
      true,
    );
  }

  _getYearsBeforeMiddle(): number {
    // Whole items are counted: 20 single years give 10, and 8 ranges of 20 years give 80.
    return Math.floor(this.getYears() / 2) * this._getYearsPerItem();
  }

  _getSupportedYears(): [first: number, last: number] {
    const type = this._getPrimaryCalendarType();
    return [CalendarUtils._minDate(type).getYear(), CalendarUtils._maxDate(type).getYear()];
  }

  _fitPage(firstYear: number, minYear: number, maxYear: number): DayDate {
    const lastAllowed = maxYear - this.getYears() * this._getYearsPerItem() + 1;
    // The minimum is applied last, so it wins where the allowed years are fewer than a page holds;
    // the page then runs past the maximum.
    return this._startOf(Math.max(Math.min(firstYear, lastAllowed), minYear));
  }

  _startOf(year: number): DayDate {
    return new DayDate(year, 0, 1, this._getPrimaryCalendarType());
  }
}

export default YearPicker;
