import CalendarWeekNumbering from '../../../base/i18n/date/CalendarWeekNumbering.ts';
import Formatting from '../../../base/i18n/Formatting.ts';
import Log from '../../../base/Log.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import { DateFormat } from '../../core/format/DateFormat.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import type { DayDate } from '../DayDate.ts';
import { SpecialDateItem } from '../SpecialDateItem.ts';
import CalendarUtils from './CalendarUtils.ts';
import { CalendarView } from './CalendarView.ts';
import MonthRenderer from './MonthRenderer.ts';
import { DayFocus } from './month/DayFocus.ts';
import { DayInput } from './month/DayInput.ts';
import { DaySelection, type SelectionState } from './month/DaySelection.ts';
import dayMarks, { type DayType } from './month/dayMarks.ts';
import weekdayNames from './month/weekdayNames.ts';

/** What a month takes from its parent, where that offers it. */
export type MonthParent = ManagedObject & {
  getFirstDayOfWeek?(): number;
  _getSpecialDates?(): SpecialDateItem[];
  /** False keeps the keys from selecting. */
  _isMultiDatesSelectionHeaderAllowed?(): boolean;
};

const MAX_DAYS = 42;

/** One month as a grid of days, alone or in a calendar. It can select days, intervals and weeks. */
export class Month extends CalendarView {
  static {
    declareClass(this, 'kaw.ui.unified.calendar.Month', {
      metadata: {
        library: 'kaw.ui.unified',
        properties: {
          /** Its month is shown, and its day has the focus. Without it, today. */
          date: { type: 'object', defaultValue: null },
          /** 0 is Sunday; -1 leaves it to the week numbering or the locale. */
          firstDayOfWeek: { type: 'int', defaultValue: -1 },
          calendarWeekNumbering: {
            type: 'kaw.base.i18n.date.CalendarWeekNumbering',
            defaultValue: 'Default',
          },
          /** One day or one interval only. */
          singleSelection: { type: 'boolean', defaultValue: true },
          showWeekNumbers: { type: 'boolean', defaultValue: true },
          showHeader: { type: 'boolean', defaultValue: false },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          /** The calendar's focused day, up to which an unfinished interval is marked. */
          _focusedDate: { type: 'object', defaultValue: null, visibility: 'hidden' },
          /** Leaves out the weeks that hold no day of the month. */
          _renderMonthWeeksOnly: { type: 'boolean', defaultValue: false, visibility: 'hidden' },
        },
        aggregations: {
          specialDates: { type: 'kaw.ui.unified.SpecialDateItem', singularName: 'specialDate' },
          /** Of a range, the first and the last day stay enabled. */
          disabledDates: { type: 'kaw.ui.unified.DateRangeItem', singularName: 'disabledDate' },
        },
        associations: { legend: { type: 'kaw.ui.unified.CalendarLegend' } },
        events: {
          /** The focus has moved to a day, or would move to one of another month. */
          focus: {
            parameters: { date: 'object', otherMonth: 'boolean', restoreOldDate: 'boolean' },
          },
          /** Days without an end say that the week is about to be deselected. */
          weekNumberSelect: {
            allowPreventDefault: true,
            parameters: { weekNumber: 'int', weekDays: 'kaw.ui.unified.DateRangeItem' },
          },
        },
      },
      renderer: MonthRenderer,
    });
  }

  declare _selection: DaySelection;
  declare _focus: DayFocus;
  declare _input: DayInput;
  declare _visibleDays: DayDate[];
  declare _bNamesLengthChecked: boolean;
  /** Whether the abbreviated names of the weekdays fit; else the narrow ones are shown. */
  declare _bLongWeekDays: boolean;

  constructor(...args: Arguments<Month>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._visibleDays = [];
    this._bNamesLengthChecked = false;
    this._bLongWeekDays = true;
    this._selection = new DaySelection(this);
    this._focus = new DayFocus(this);
    this._input = new DayInput(this);
    this.addDelegate(this._input);
  }

  override exit(): void {
    super.exit();
    this._input.stopDragging();
    this._selection.destroy();
  }

  /** The stored date itself: a change of it shows with the next rendering. */
  getDate(): Date | null {
    return this.getProperty('date');
  }

  /** Throws for what is no date of the years 1 to 9999. */
  setDate(date: Date | null | undefined): this {
    return date
      ? this._setDate(CalendarUtils._toCheckedDay(date, this._getPrimaryCalendarType()))
      : this.setProperty('date', null);
  }

  /** Shows the month of the date, and takes no focus. */
  displayDate(date: Date): this {
    return this.setDate(date);
  }

  /** Whether the date lies in the month that is shown. */
  checkDateFocusable(date: Date): boolean {
    return this._holds(this._toDay(date));
  }

  override onBeforeRendering(): void {
    const hasBoth =
      this.getFirstDayOfWeek() !== -1 && this.getCalendarWeekNumbering() !== 'Default';
    if (hasBoth) {
      Log.warning(
        'Both properties firstDayOfWeek and calendarWeekNumbering should not be used at the same time!',
      );
    }
  }

  override onAfterRendering(): void {
    this._focus.afterRendering();
    if (!this._bNamesLengthChecked) {
      weekdayNames.fit(this);
    }
    this.fireEvent('_renderMonth');
  }

  override onThemeChanged(): void {
    if (this.getDomRef()) {
      weekdayNames.fitAnew(this);
    }
  }

  override onlocalizationChanged(): void {
    super.onlocalizationChanged();
    this._bLongWeekDays = true;
    this._bNamesLengthChecked = false;
  }

  override _onItemFocus(index: number, event: ControlEvent): void {
    const day = this._focus.arriveAt(index, event);
    if (this._pointer.isMousePress(event)) {
      this._input.pressDay(day, event);
    }
  }

  override _handleBorderReached(event: ControlEvent): void {
    this._focus.crossBorder(event);
  }

  override _onMouseRelease(): boolean {
    return this._input.release();
  }

  override _onFingerTap(event: ControlEvent): void {
    this._input.tap(event);
  }

  /** The day on which the focus stands. */
  _getDate(): DayDate {
    return this._toDay(this.getDate());
  }

  _setDate(day: DayDate): this {
    CalendarUtils._checkCalendarDate(day);
    CalendarUtils._checkYearInValidRange(day.getYear(), day.getCalendarType());
    this.setProperty('date', day.toLocalJSDate(), true).invalidate();
    return this;
  }

  _holds(day: DayDate): boolean {
    return CalendarUtils._isSameMonthAndYear(this._getDate(), day);
  }

  /** The days of the grid for a month; without one, those of the last call. */
  _getVisibleDays(inMonth?: DayDate, keepBeforeFirstYear = false): DayDate[] {
    if (inMonth) {
      this._visibleDays = this._getDaysFor(inMonth, keepBeforeFirstYear);
    }
    return this._visibleDays;
  }

  _getDaysFor(inMonth: DayDate, keepBeforeFirstYear = false): DayDate[] {
    const first = this._toDay(inMonth).startOfMonth();
    const start = this._getWeekStart(first);
    const end = this.getProperty('_renderMonthWeeksOnly')
      ? this._getWeekStart(first.endOfMonth()).plusDays(6)
      : undefined;
    return Array.from({ length: MAX_DAYS }, (_, index) => start.plusDays(index))
      .filter((day) => !end?.isBefore(day))
      .filter((day) => day.isSupported() || (keepBeforeFirstYear && day.isBefore(first)));
  }

  _getFirstDayOfWeek(): number {
    const own = this._getOwner()?.getFirstDayOfWeek?.() ?? this.getFirstDayOfWeek();
    if (own >= 0 && own <= 6) {
      return own;
    }
    const rules = CalendarWeekNumbering.getWeekConfigurationValues(this.getCalendarWeekNumbering());
    return rules?.firstDayOfWeek ?? CalendarUtils._getLocaleData().getFirstDayOfWeek();
  }

  _getWeekStart(day: DayDate): DayDate {
    return CalendarUtils._getFirstDateOfWeek(day, { firstDayOfWeek: this._getFirstDayOfWeek() });
  }

  /** By the weeks that the rows show, whatever numbering is configured. */
  _calculateWeekNumber(day: DayDate): number {
    const numbering = this.getCalendarWeekNumbering();
    const firstDay = this._getFirstDayOfWeek();
    const isLocal = firstDay === CalendarUtils._getLocaleData().getFirstDayOfWeek();
    return CalendarUtils.calculateWeekNumber(
      day,
      this._getPrimaryCalendarType(),
      Formatting.getLanguageTag().toString(),
      numbering === 'Default' && !isLocal ? null : numbering,
      firstDay,
    );
  }

  _showsWeekNumbers(): boolean {
    return this.getShowWeekNumbers() && this._getPrimaryCalendarType() !== 'Islamic';
  }

  _getFormatLong(calendarType = this._getPrimaryCalendarType()): DateFormat {
    return DateFormat.getDateInstance({ style: 'long', calendarType });
  }

  _getSpecialDates(): SpecialDateItem[] {
    return (
      this._getOwner()?._getSpecialDates?.() ??
      SpecialDateItem.withNonWorkingDays(this.getSpecialDates())
    );
  }

  _getDateTypes(day: DayDate, specialDates = this._getSpecialDates()): DayType[] {
    return dayMarks.typesOf(day, specialDates);
  }

  _checkDateEnabled(day: DayDate): boolean {
    CalendarUtils._checkCalendarDate(day);
    const isOutside = CalendarUtils._isOutside(day, this._oMinDate, this._oMaxDate);
    return !isOutside && !dayMarks.isDisabled(day, this.getDisabledDates());
  }

  _checkDateSelected(day: DayDate): SelectionState {
    CalendarUtils._checkCalendarDate(day);
    return this._selection.stateOf(day);
  }

  _getOwner(): MonthParent | null {
    return this.getParent();
  }

  /** This month and those beside it in its calendar, which share one selection. */
  _getSiblings(): Month[] {
    return this._calendar?._months.getAll() ?? [this];
  }

  /** The day of the cell that an element lies in. Cells before the year 1 have none. */
  _getDayAt(element: Element | null | undefined): DayDate | undefined {
    const index = this._getItemElements().findIndex((cell) => cell.contains(element ?? null));
    const day = this._visibleDays[index];
    return day?.isSupported() ? this._toDay(day) : undefined;
  }
}

export default Month;
