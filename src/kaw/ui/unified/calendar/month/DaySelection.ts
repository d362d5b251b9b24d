import { DateRangeItem } from '../../DateRangeItem.ts';
import type { DayDate } from '../../DayDate.ts';
import CalendarUtils from '../CalendarUtils.ts';
import type { Month } from '../Month.ts';

/** Not selected; a single day; an interval's start, its end, a day within it; an interval of one day. */
export type SelectionState = 0 | 1 | 2 | 3 | 4 | 5;

/** The selected dates as a month reads and changes them. Each change renders the months that show them. */
export class DaySelection {
  readonly #month: Month;
  /** What the last "weekNumberSelect" has told; listeners may keep it until the next. */
  #weekDays: DateRangeItem | undefined;

  constructor(month: Month) {
    this.#month = month;
  }

  destroy(): void {
    this.#weekDays?.destroy();
  }

  stateOf(day: DayDate): SelectionState {
    const items = this.#month._getSelectedDates();
    for (const item of this.#month.getSingleSelection() ? items.slice(0, 1) : items) {
      const { start, end } = item._getDays();
      const state =
        start && (end ? stateInInterval(day, start, end) : this.#stateByStart(day, start));
      if (state) {
        return state;
      }
    }
    return 0;
  }

  /** The start of the interval whose end the user has yet to choose. */
  getOpenStart(): DayDate | undefined {
    const month = this.#month;
    return month.getIntervalSelection() ? month._getSelectedDates()[0]?._getOpenStart() : undefined;
  }

  isOfSeveralDays(): boolean {
    return !this.#month.getSingleSelection() && !this.#month.getIntervalSelection();
  }

  allowsWeeks(): boolean {
    const month = this.#month;
    return month._showsWeekNumbers() && month.getSingleSelection() === month.getIntervalSelection();
  }

  /** Answers whether the day was taken: a disabled one is not. */
  selectDay(day: DayDate): boolean {
    if (!this.#month._checkDateEnabled(day)) {
      return false;
    }
    if (this.#month.getIntervalSelection()) {
      this.#getFirstItem()._pickForInterval(day);
    } else if (this.#month.getSingleSelection()) {
      this.#getFirstItem()._setDays(day);
    } else {
      this.#setSelected([day], !this.#findItem(day));
    }
    this.#render();
    return true;
  }

  selectInterval(from: DayDate, to: DayDate): void {
    this.#getFirstItem()._setDays(...CalendarUtils._inOrder(from, to));
    this.#render();
  }

  /** All days from the one that was selected last. */
  selectUpTo(day: DayDate): void {
    const last = this.#month._getSelectedDates().at(-1)?._getDays().start;
    this.#setSelected(this.#enabledDays(...CalendarUtils._inOrder(last ?? day, day)), true);
    this.#render();
  }

  /**
   * Selects the week, or deselects it where it is selected. Answers its first day within the limits,
   * if it has one, and whether the selection has changed.
   */
  toggleWeek(weekStart: DayDate): { first: DayDate; isChanged: boolean } | undefined {
    const month = this.#month;
    const { _oMinDate: min, _oMaxDate: max } = month;
    const weekEnd = weekStart.plusDays(6);
    if (weekStart.isAfter(max) || weekEnd.isBefore(min)) {
      return undefined;
    }
    const [first, last] = [weekStart.clamp(min, max), weekEnd.clamp(min, max)];
    const isChanged = this.isOfSeveralDays()
      ? this.#toggleDays(month._calculateWeekNumber(weekStart), first, last)
      : this.#toggleInterval(first, last);
    this.#render();
    return { first, isChanged };
  }

  /** Shows in the document alone what the interval from its start to a day would be. */
  preview(start: DayDate, day: DayDate): void {
    const [first, last] = CalendarUtils._inOrder(start, day);
    for (const month of this.#month._getSiblings()) {
      const days = month._getVisibleDays();
      month._getItemElements().forEach(({ classList }, index) => {
        const isAllowed = !CalendarUtils._isOutside(days[index], month._oMinDate, month._oMaxDate);
        const isBetween = isAllowed && CalendarUtils._isBetween(days[index], first, last);
        classList.toggle('kawUiCalItemSelBetween', isBetween);
        if (!first.isSame(days[index]) && !last.isSame(days[index])) {
          classList.remove('kawUiCalItemSel');
        }
      });
    }
  }

  #stateByStart(day: DayDate, start: DayDate): SelectionState {
    if (day.isSame(start)) {
      return 1;
    }
    const month = this.#month;
    const focused: DayDate | null = month.getProperty('_focusedDate');
    if (!focused || !month.getIntervalSelection()) {
      return 0;
    }
    const isOnlyMonth = month._calendar?._months.getAll().length === 1;
    const isOutOfSight = isOnlyMonth && !CalendarUtils._isSameMonthAndYear(focused, start);
    const [first, last] = CalendarUtils._inOrder(start, focused);
    return !isOutOfSight && CalendarUtils._isBetween(day, first, last, true) ? 4 : 0;
  }

  #toggleDays(weekNumber: number, first: DayDate, last: DayDate): boolean {
    const days = this.#enabledDays(first, last);
    const selects = !days.every((day) => this.#findItem(day));
    this.#weekDays?.destroy();
    this.#weekDays = new DateRangeItem()._setDays(first, selects ? last : undefined);

    const goesOn = this.#month.fireWeekNumberSelect({ weekNumber, weekDays: this.#weekDays });
    if (goesOn) {
      this.#setSelected(days, selects);
    }
    return goesOn;
  }

  #toggleInterval(first: DayDate, last: DayDate): boolean {
    const item = this.#getFirstItem();
    const { start, end } = item._getDays();
    if (first.isSame(start) && last.isSame(end)) {
      item._setDays(undefined);
    } else {
      item._setDays(first, last);
    }
    return true;
  }

  #enabledDays(first: DayDate, last: DayDate): DayDate[] {
    const days: DayDate[] = [];
    for (let day = first; !day.isAfter(last); day = day.plusDays(1)) {
      days.push(day);
    }
    return days.filter((day) => this.#month._checkDateEnabled(day));
  }

  /** One item for each day. */
  #setSelected(days: DayDate[], isSelected: boolean): void {
    const items = this.#month._getSelectedDates();
    const byDay = new Map(items.map((item) => [item._getDays().start?.toKey(), item]));
    for (const day of days) {
      const item = byDay.get(day.toKey());
      if (isSelected && !item) {
        this.#month._addSelectedItem()._setDays(day);
      } else if (!isSelected) {
        item?.destroy(true);
      }
    }
  }

  #findItem(day: DayDate): DateRangeItem | undefined {
    return this.#month._getSelectedDates().find((item) => day.isSame(item._getDays().start));
  }

  #getFirstItem(): DateRangeItem {
    return this.#month._getSelectedDates()[0] ?? this.#month._addSelectedItem();
  }

  #render(): void {
    for (const month of this.#month._getSiblings()) {
      month.invalidate();
    }
  }
}

export default DaySelection;

function stateInInterval(day: DayDate, ...ends: [DayDate, DayDate]): SelectionState {
  const [start, end] = CalendarUtils._inOrder(...ends);
  if (day.isSame(start)) {
    return day.isSame(end) ? 5 : 2;
  }
  if (day.isSame(end)) {
    return 3;
  }
  return CalendarUtils._isBetween(day, start, end) ? 4 : 0;
}
