import type { Calendar } from '../../Calendar.ts';
import type { DayDate } from '../../DayDate.ts';
import type { DaySpan } from '../dayTexts.ts';
import { MonthPicker } from '../MonthPicker.ts';
import type { Picker } from '../Picker.ts';
import { YearPicker } from '../YearPicker.ts';
import { YearRangePicker } from '../YearRangePicker.ts';

/** The pickers of a calendar: what they open with, how they page, and where a pick leads. */
export class CalendarPickers {
  readonly months: MonthPicker;
  readonly years: YearPicker;
  readonly yearRanges: YearRangePicker;
  /** The month picker is shown only to see whether the long names fit. */
  isMeasuring = false;
  readonly #calendar: Calendar;

  constructor(calendar: Calendar) {
    this.#calendar = calendar;
    const pageChange = () => calendar._updateHeader();
    this.months = new MonthPicker(calendar.getId('-MP'), { select: () => calendar._selectMonth() });
    this.years = new YearPicker(calendar.getId('-YP'), {
      select: () => calendar._selectYear(),
      pageChange,
    });
    this.yearRanges = new YearRangePicker(calendar.getId('-YRP'), {
      select: () => calendar._selectYearRange(),
      pageChange,
    });

    for (const picker of this.getAll()) {
      picker._calendar = calendar;
    }
    this.months.addDelegate({
      onAfterRendering: () => this.isMeasuring && calendar._closePickers(),
    });
    calendar
      .setAggregation('monthPicker', this.months)
      .setAggregation('yearPicker', this.years)
      .setAggregation('yearRangePicker', this.yearRanges);
  }

  /** In the order of the modes. */
  getAll(): Picker[] {
    return [this.months, this.years, this.yearRanges];
  }

  /** The picker of years or of their ranges, while it is open. */
  getPaged(): YearPicker | undefined {
    return [this.years, this.yearRanges][this.#calendar._iMode - 2];
  }

  /** The next rendering shows the month picker, and the one after it what the user is to see. */
  measureMonthNames(): void {
    this.#calendar.setProperty('_currentPicker', 'monthPicker');
    this.isMeasuring = true;
  }

  prepareMonths(): void {
    this.showYearOfMonths();
    this.months.setMonth(this.#getSubject().getMonth());
  }

  /** Gives the month picker its year, and the months of that year within the limits. */
  showYearOfMonths(): void {
    const { _oMinDate: min, _oMaxDate: max } = this.#calendar;
    const day = this.#getSubject();
    const [first, last] = [day.startOfYear(), day.endOfYear()].map((end) => end.clamp(min, max));
    this.months._setDate(day).setMinMax(first.getMonth(), last.getMonth());
  }

  prepareYears(): void {
    this.years.setDate(this.#getSubject().toLocalJSDate());
  }

  prepareYearRanges(): void {
    const { yearRanges } = this;
    const shift = yearRanges.getColumns() % 2 ? Math.floor(yearRanges.getRangeSize() / 2) : 0;
    const start = this.years._getPage().start.startOfYear(shift);
    yearRanges.setDate((start.isSupported() ? start : this.#getSubject()).toLocalJSDate());
  }

  /** The days that the open picker covers. */
  getShownSpan(): DaySpan {
    const day = this.#getSubject();
    return this.getPaged()?._getPage() ?? { start: day.startOfYear(), end: day.endOfYear() };
  }

  /** What an arrow of the header does. */
  turnPage(direction: 1 | -1): void {
    const calendar = this.#calendar;
    if (calendar._iMode === 0) {
      const { start } = calendar._months.getShown();
      calendar._focusDate(direction > 0 ? start.startOfMonth(1) : start.plusDays(-1), true);
      return;
    }
    if (calendar._iMode === 1) {
      calendar._setFocusedDate(calendar._getFocusedDate().plusMonths(12 * direction));
      this.showYearOfMonths();
    }
    this.getPaged()?.[direction > 0 ? 'nextPage' : 'previousPage']();
    calendar._updateHeader();
  }

  /** The day to focus, so that the picked month is shown where its picker was opened. */
  getDayInPickedMonth(): DayDate {
    const subject = this.#getSubject();
    const focused = this.#calendar._getFocusedDate();
    const picked = subject.startOfMonth(
      this.months.getProperty('_focusedMonth') - subject.getMonth(),
    );
    const wanted = this.#isForSecondMonth() ? picked.startOfMonth(-1) : picked;
    const first = this.#calendar._months.getFirstFor(wanted);
    return focused.plusMonths(
      12 * (first.getYear() - focused.getYear()) + first.getMonth() - focused.getMonth(),
    );
  }

  getDayInPickedYear(): DayDate {
    const years = this.years._getDate().getYear() - this.#getSubject().getYear();
    return this.#calendar._getFocusedDate().plusMonths(12 * years);
  }

  /** The day that the pickers are about: the focused one, or one of the month after it. */
  #getSubject(): DayDate {
    const focused = this.#calendar._getFocusedDate();
    const next = focused.startOfMonth(1);
    return this.#isForSecondMonth() && next.isSupported() ? next : focused;
  }

  #isForSecondMonth(): boolean {
    return this.#calendar._bActionTriggeredFromSecondHeader;
  }
}

export default CalendarPickers;
