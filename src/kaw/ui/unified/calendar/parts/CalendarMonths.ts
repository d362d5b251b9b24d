/*
 * Keeps a calendar's month grids at the number asked for, gives them their dates and column
 * widths, and passes their events on to the calendar. The grids live in the calendar's "month"
 * aggregation; only the column count, the size class and the resize registration are held here. A
 * new count and a new size class both end in the same arranging step, which sets the widths and
 * the calendar's style classes. Which months are due is worked out from the focused day,
 * separately from writing them into the grids, so a caller passes the start of the one to the
 * other.
 */
import Localization from '../../../../base/i18n/Localization.ts';
import type { EventOf } from '../../../base/declared.ts';
import ResizeHandler from '../../../core/ResizeHandler.ts';
import Device from '../../../Device.ts';
import Geometry from '../../../dom/Geometry.ts';
import type { Calendar } from '../../Calendar.ts';
import type { DayDate } from '../../DayDate.ts';
import CalendarUtils from '../CalendarUtils.ts';
import type { DaySpan } from '../dayTexts.ts';
import { Month } from '../Month.ts';

export type MonthsLayout = 'twoInOneColumn' | 'twoInTwoColumns' | 'other';

/** The month grids of a calendar: how many there are, what they show, and their columns. */
export class CalendarMonths {
  readonly #calendar: Calendar;
  #columns = 1;
  /** 0 to 3: phone, tablet, desktop, large desktop. */
  #sizeClass = 0;
  /**
   * Set only while the width is watched, which keeps watchWidth from registering twice.
   */
  #resizeId: string | undefined;

  constructor(calendar: Calendar) {
    this.#calendar = calendar;
  }

  /**
   * Ends the watching only and leaves the grids alone. Clearing the id lets watchWidth register
   * again once there are several months.
   */
  destroy(): void {
    ResizeHandler.deregister(this.#resizeId);
    this.#resizeId = undefined;
  }

  getAll(): Month[] {
    return this.#calendar.getAggregation('month') ?? [];
  }

  /** The grid whose month holds the day. */
  find(day: DayDate): Month | undefined {
    return this.getAll().find((month) => month._holds(day));
  }

  setCount(count: number): void {
    const calendar = this.#calendar;
    // The slice is a copy, so destroying grids does not disturb the loop.
    for (const surplus of this.getAll().slice(count)) {
      surplus.destroy();
    }
    // Surplus grids go from the end, so counting on from the length gives ids that no remaining
    // grid has.
    for (let index = this.getAll().length; index < count; index += 1) {
      calendar.addAggregation('month', this.#create(index));
    }
    for (const month of this.getAll()) {
      // up to two months are named by the header
      month.setShowHeader(count > 2).setProperty('_renderMonthWeeksOnly', count > 1);
      // Without a date on the first grid, getShown starts afresh from the focused day.
      month.setProperty('date', null, true);
    }
    this.#arrange();
  }

  /** The months stay as they are while the focused day is among them. */
  getShown(): DaySpan {
    const months = this.getAll();
    const focused = this.#calendar._getFocusedDate();
    // A single month does not stay: it follows the focus.
    const stays = months.length > 1 && months[0].getDate() && this.find(focused);
    const start = stays ? months[0]._getDate().startOfMonth() : this.getFirstFor(focused);
    // With two months from 1 March, startOfMonth(2) is 1 May, and the day before it, 30 April, is
    // the end.
    return { start, end: start.startOfMonth(months.length).plusDays(-1) };
  }

  /** The first month to show for a day: its own, unless the last one would then lie beyond 9999. */
  getFirstFor(day: DayDate): DayDate {
    // With two months the latest start is one month before the last: for a Gregorian day in
    // December 9999 the grids show November and December.
    const latest = CalendarUtils._maxDate(day.getCalendarType()).startOfMonth(
      1 - this.getAll().length,
    );
    return (day.isAfter(latest) ? latest : day).startOfMonth();
  }

  show(first: DayDate): void {
    const focused = this.#calendar._getFocusedDate();
    this.getAll().forEach((month, index) => {
      const start = first.startOfMonth(index);
      // The grid of the focused month gets the focused day itself, the others their first day.
      month._setDate(CalendarUtils._isSameMonthAndYear(start, focused) ? focused : start);
    });
  }

  getColumns(): number {
    return this.#columns;
  }

  getLayout(): MonthsLayout {
    if (this.getAll().length !== 2) {
      return 'other';
    }
    return this.#columns === 2 ? 'twoInTwoColumns' : 'twoInOneColumn';
  }

  /** A single month has nothing to arrange, so nobody watches its size. */
  watchWidth(): void {
    const element = this.#calendar.getDomRef();
    if (this.getAll().length === 1) {
      this.destroy();
    } else if (element && !this.#resizeId) {
      this.#resizeId = ResizeHandler.register(this.#calendar, ({ size }) =>
        this.setWidth(size.width),
      );
      // The present width is applied at once, without waiting for a change of size.
      this.setWidth(Geometry.boxOf(element).width);
    }
  }

  setWidth(width: number): void {
    const { RANGESETS, _predefinedRangeSets: rangeSets } = Device.media;
    const { points } = rangeSets[RANGESETS.KAW_STANDARD_EXTENDED];
    // Counts the thresholds reached: if they were 600, 1000 and 1400, a width of 1100 would give
    // 2.
    const sizeClass = points.slice(0, 3).filter((point) => width >= point).length;
    // A width of 0, as of a hidden element, keeps the last arrangement. Invalidating only when the
    // class changes keeps a rendering that measures the width from causing another without end.
    if (width > 0 && sizeClass !== this.#sizeClass) {
      this.#sizeClass = sizeClass;
      this.#arrange();
      this.#calendar.invalidate();
    }
  }

  #arrange(): void {
    const months = this.getAll();
    // Class 0 has room for one column, class 3 for four.
    this.#columns = chooseColumns(months.length, this.#sizeClass + 1);
    for (const month of months) {
      month.setWidth(`${100 / this.#columns}%`);
    }

    const layout = this.getLayout();
    const isSideBySide = layout === 'twoInTwoColumns';
    // these write the year before the month
    const isJaZh = ['ja', 'zh'].includes(Localization.getLanguageTag().language);
    this.#calendar
      .toggleStyleClass('kawUiCalTwoMonthsTwoColumnsJaZh', isSideBySide && isJaZh)
      .toggleStyleClass('kawUiCalTwoMonthsTwoColumns', isSideBySide && !isJaZh)
      .toggleStyleClass('kawUiCalTwoMonthsInOneColumn', layout === 'twoInOneColumn');
  }

  #create(index: number): Month {
    const calendar = this.#calendar;
    const month = new Month(calendar.getId(`-Month${index}`), {
      focus: (event) => this.#onFocus(event),
      select: () => calendar.fireSelect(),
      weekNumberSelect: (event) => this.#onWeekNumberSelect(event),
    });
    // The selection code of a month reaches the calendar's other grids through this.
    month._calendar = calendar;
    return month.attachEvent('_renderMonth', () => calendar.fireEvent('_renderMonth'));
  }

  #onFocus(event: EventOf<Month, 'focus'>): void {
    const calendar = this.#calendar;
    const day = event.getSource()._toDay(event.getParameter('date'));
    if (calendar.getIntervalSelection()) {
      // Every grid needs the focused day, since the stretch from an open start to it may cross
      // several months.
      for (const month of this.getAll()) {
        month.setProperty('_focusedDate', day);
      }
    }
    if (!event.getParameter('restoreOldDate')) {
      calendar._focusDate(day, event.getParameter('otherMonth'), false, true);
    } else if (!day.isSame(calendar._getFocusedDate())) {
      // The calendar's focus stays, and the grids get back the dates that belong to it.
      this.show(this.getShown().start);
    }
  }

  #onWeekNumberSelect(event: EventOf<Month, 'weekNumberSelect'>): void {
    const { weekNumber, weekDays } = event.getParameters();
    const goesOn = this.#calendar.fireWeekNumberSelect({ weekNumber, weekDays });
    const { start } = weekDays._getDays();
    if (start) {
      // The focus moves to the week even if a listener has prevented its selection.
      this.#calendar._focusDate(start, !this.find(start), false, false);
    }
    if (!goesOn) {
      // Hands the calendar's refusal back to the month, which then leaves its selected days
      // unchanged.
      event.preventDefault();
    }
  }
}

export default CalendarMonths;

/** The most columns that leave no gap in the last row; else those whose last row is fullest. */
function chooseColumns(months: number, room: number): number {
  // With room for two at most, or for all in one row, there is nothing to weigh.
  if (room <= 2 || room >= months) {
    return Math.min(room, months);
  }
  const counts = Array.from({ length: room - 1 }, (_, fewer) => room - fewer);
  // A last row without a gap has the remainder 0, which counts as 1, the best value.
  const fullness = (columns: number) => (months % columns) / columns || 1;
  // Counts run from the widest down to 2, and a tie keeps the wider. For 6 months and room for 4,
  // the values are 0.5, 1 and 1, so 3 columns win; for 5 months they are 0.25, 0.67 and 0.5, so
  // again 3.
  return counts.reduce((best, columns) => (fullness(columns) > fullness(best) ? columns : best));
}
