import './library.ts';
import type CalendarType from '../../base/i18n/date/CalendarType.ts';
import Formatting from '../../base/i18n/Formatting.ts';
import Log from '../../base/Log.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Control } from '../core/Control.ts';
import { Element } from '../core/Element.ts';
import type { ControlEvent } from '../events/ControlEvent.ts';
import Keys from '../events/KeyCodeTable.ts';
import type { CalendarLegend } from './CalendarLegend.ts';
import CalendarRenderer from './CalendarRenderer.ts';
import CalendarUtils from './calendar/CalendarUtils.ts';
import type { CalendarView } from './calendar/CalendarView.ts';
import dayTexts, { type DaySpan } from './calendar/dayTexts.ts';
import type { MonthParent } from './calendar/Month.ts';
import type { MonthPicker } from './calendar/MonthPicker.ts';
import type { TypeFilter } from './calendar/month/dayCell.ts';
import type { Picker } from './calendar/Picker.ts';
import { CalendarMonths } from './calendar/parts/CalendarMonths.ts';
import { CalendarPickers } from './calendar/parts/CalendarPickers.ts';
import calendarHeader from './calendar/parts/calendarHeader.ts';
import calendarLimits from './calendar/parts/calendarLimits.ts';
import calendarMetadata from './calendar/parts/calendarMetadata.ts';
import configureViews from './calendar/parts/configureViews.ts';
import type { YearPicker } from './calendar/YearPicker.ts';
import type { YearRangePicker } from './calendar/YearRangePicker.ts';
import { DayDate } from './DayDate.ts';
import { SpecialDateItem } from './SpecialDateItem.ts';

export interface SpecialDatesOrigin {
  _getSpecialDates(): SpecialDateItem[];
}

/** The values of `_currentPicker`; the position of each is its mode. */
const VIEWS = ['month', 'monthPicker', 'yearPicker', 'yearRangePicker'] as const;

/** The properties that the views take over. */
const HANDED_ON = new Set([
  'months',
  'primaryCalendarType',
  'secondaryCalendarType',
  'minDate',
  'maxDate',
  'intervalSelection',
  'singleSelection',
  'showWeekNumbers',
  'calendarWeekNumbering',
]);

/**
 * Month grids in which the user picks a day, several days or an interval, with pickers for months
 * and years to get about quickly. What it shows follows from its focused day and its mode.
 */
export class Calendar extends Control {
  static {
    declareClass(this, 'kaw.ui.unified.Calendar', {
      metadata: calendarMetadata,
      renderer: CalendarRenderer,
    });
  }

  declare _months: CalendarMonths;
  declare _pickers: CalendarPickers;
  declare _oMinDate: DayDate;
  declare _oMaxDate: DayDate;
  /** There from the first time that it is asked for. */
  declare _oFocusedDate: DayDate | undefined;
  /** The first month as listeners know it. */
  declare _toldStart: DayDate | undefined;
  /** The open picker is about the second of two months. */
  declare _bActionTriggeredFromSecondHeader: boolean;
  declare _bSkipCancelButtonRendering: boolean;
  declare _specialDatesOrigin: SpecialDatesOrigin | undefined;
  declare _typeFilter: TypeFilter | undefined;
  /** The ids of the selected days that came from data. */
  declare _boundDates: string | undefined;

  constructor(...args: Arguments<Calendar>) {
    super(...args);
  }

  override init(): void {
    this._oMinDate = CalendarUtils._minDate();
    this._oMaxDate = CalendarUtils._maxDate();
    this._bActionTriggeredFromSecondHeader = false;
    this._bSkipCancelButtonRendering = false;
    this.data('kaw-ui-fastnavgroup', 'true', true);

    this._initializeHeader();
    this._months = new CalendarMonths(this);
    this._months.setCount(1);
    this._pickers = new CalendarPickers(this);
    configureViews(this);
    this._pickers.measureMonthNames();
  }

  override exit(): void {
    this._months.destroy();
  }

  override setProperty(name: string, value: unknown, suppressInvalidate?: boolean): this {
    super.setProperty(name, value, suppressInvalidate);
    if (name === 'months') {
      this._months.setCount(Math.max(1, this.getMonths()));
    } else if (name === 'primaryCalendarType') {
      this._oMinDate = this._toDay(this._oMinDate);
      this._oMaxDate = this._toDay(this._oMaxDate);
      this._oFocusedDate &&= this._toDay(this._oFocusedDate);
    }
    if (HANDED_ON.has(name)) {
      configureViews(this);
    }
    return this;
  }

  /** Days that its user has added belong to no entry of the data, and those of others may be gone. */
  override updateAggregation(...args: Parameters<Control['updateAggregation']>): void {
    const getIds = () => this.getSelectedDates().map((item) => item.getId());
    if (args[0] === 'selectedDates' && getIds().join() !== (this._boundDates ?? '')) {
      this.destroySelectedDates();
    }
    super.updateAggregation(...args);
    if (args[0] === 'selectedDates') {
      this._boundDates = getIds().join();
    }
  }

  /** A last day before it moves to the end of its month. Throws for what is no date of the years 1 to 9999. */
  setMinDate(date: Date | null | undefined): this {
    calendarLimits.set(this, 'minDate', date);
    return this;
  }

  setMaxDate(date: Date | null | undefined): this {
    calendarLimits.set(this, 'maxDate', date);
    return this;
  }

  /** Shows the month of the date and gives its day the focus. Throws for a day beyond the limits. */
  focusDate(date: Date | null | undefined): this {
    this.displayDate(date);
    if (date && this.getDomRef() && this._iMode === 0) {
      this._addMonthFocusDelegate();
    }
    return this;
  }

  /** The same, but leaves the focus where it is. */
  displayDate(date: Date | null | undefined): this {
    if (!date) {
      return this;
    }
    const day = CalendarUtils._toCheckedDay(date, this._getPrimaryCalendarType());
    if (CalendarUtils._isOutside(day, this._oMinDate, this._oMaxDate)) {
      throw new Error(`Date must not be in valid range (minDate and maxDate); ${this}`);
    }
    this._setFocusedDate(day);
    this._renderMonth(true);
    if (this._iMode > 0) {
      this.invalidate();
    }
    return this;
  }

  /** The first day of the first month. */
  getStartDate(): Date {
    return this._months.getShown().start.toLocalJSDate();
  }

  override getFocusDomRef(): HTMLElement | null {
    return this._getCurrentView().getFocusDomRef();
  }

  override onBeforeRendering(): void {
    if (this.getFirstDayOfWeek() !== -1 && this.getCalendarWeekNumbering() !== 'Default') {
      Log.warning(
        'Both properties firstDayOfWeek and calendarWeekNumbering should not be used at the same time!',
        String(this),
      );
    }
    const initial: Date | null = this.getInitialFocusedDate();
    if (initial) {
      this._setFocusedDate(this._toDay(initial));
    }

    const { start } = this._months.getShown();
    this._months.show(start);
    if (this._iMode === 0 || !this._toldStart) {
      this._toldStart = start;
    }
    this._pickers.showYearOfMonths();
    this._updateHeader();

    const legend: CalendarLegend | undefined = Element.getElementById(this.getLegend());
    if (legend) {
      legend._calendarId = this.getId();
    }
  }

  override onAfterRendering(): void {
    this._months.watchWidth();
  }

  /** Another language can have another calendar. */
  onlocalizationChanged(): void {
    this.setPrimaryCalendarType(this.getPrimaryCalendarType()).invalidate();
  }

  override onThemeChanged(): void {
    const root = this.getDomRef();
    if (root && !this._getSucessorsPickerPopup()) {
      this._pickers.measureMonthNames();
      if (root.contains(document.activeElement)) {
        this._addMonthFocusDelegate();
      }
    }
  }

  override onkeydown(event: ControlEvent): void {
    if (event.keyCode !== Keys.F4) {
      return;
    }
    event.preventDefault();
    if (event.shiftKey) {
      this._showWiderPicker();
    } else if (this._iMode === 0) {
      this._showMonthPicker();
    }
    // at once, as the next key is meant for the picker
    this.rerender();
  }

  /** Closes a picker first. */
  override onkawescape(event: ControlEvent): void {
    if (this._iMode === 0) {
      this.fireCancel();
    } else {
      event.stopPropagation();
      this._closePickers();
      // the arrows of the month picker may have led to another year
      this._focusDate(
        this._getFocusedDate(),
        !this._months.getShown().start.isSame(this._toldStart),
      );
      this._addMonthFocusDelegate();
    }
  }

  override onclick(event: ControlEvent): void {
    if (event.target === this.getDomRef('cancel') && !event.isMarked('delayedMouseEvent')) {
      this.onkawescape(event);
    }
  }

  // what derived calendars override

  _initializeHeader(): void {
    this.setAggregation('header', calendarHeader.create(this, false));
    this.setAggregation('secondMonthHeader', calendarHeader.create(this, true));
  }

  /** With `_enableArrows`, the only way in which the header is written. */
  _setHeaderText(): void {
    calendarHeader.write(this);
  }

  _enableArrows(previous: boolean, next: boolean): void {
    calendarHeader.enableArrows(this, previous, next);
  }

  /** Returns to the view in which the user selects. */
  _closePickers(): void {
    this._bActionTriggeredFromSecondHeader = false;
    this._showView('month');
  }

  /** Whether a pick there is a selection, rather than a way to other days. */
  _selectsWith(_picker: Picker): boolean {
    return false;
  }

  _givesFocusToPickers(): boolean {
    return !this._pickers.isMeasuring;
  }

  /** Whether the pickers are shown in a popup of a derived calendar, which then sets them up. */
  _getSucessorsPickerPopup(): boolean {
    return false;
  }

  /** Takes part in each move of the focus, and answers whether "startDateChange" is to fire. */
  _focusDateExtend?(day: DayDate, otherMonth: boolean, keepStartDate: boolean): boolean;

  _handlePrevious(): void {
    this._pickers.turnPage(-1);
  }

  _handleNext(): void {
    this._pickers.turnPage(1);
  }

  _selectMonth(): void {
    this._returnTo(this._pickers.getDayInPickedMonth());
  }

  _selectYear(): void {
    this._returnTo(this._pickers.getDayInPickedYear());
  }

  _selectYearRange(): void {
    this._setFocusedDate(
      this._getFocusedDate().inYear(this._getYearRangePicker()._getMiddleYear()),
    );
    this._showYearPicker();
  }

  // modes

  /** 0 for the days; 1, 2 and 3 for the pickers of months, years and ranges of years. */
  get _iMode(): number {
    const views: readonly string[] = VIEWS;
    return Math.max(0, views.indexOf(this.getProperty('_currentPicker')));
  }

  _showView(view: (typeof VIEWS)[number]): void {
    this._pickers.isMeasuring = false;
    this.setProperty('_currentPicker', view);
    this._updateHeader();
  }

  _showMonthPicker(): void {
    this._pickers.prepareMonths();
    this._showView('monthPicker');
  }

  _showYearPicker(): void {
    this._pickers.prepareYears();
    this._showView('yearPicker');
  }

  _showYearRangePicker(): void {
    this._pickers.prepareYearRanges();
    this._showView('yearRangePicker');
  }

  /** Years, and from there their ranges. */
  _showWiderPicker(): void {
    if (this._iMode < 2) {
      this._showYearPicker();
    } else if (this._iMode === 2) {
      this._showYearRangePicker();
    }
  }

  /** Leaves a picker for the days. */
  _returnTo(day: DayDate): void {
    this._closePickers();
    this._focusDate(day, true);
  }

  _handleCurrentDate(): void {
    this._returnTo(this._toDay());
  }

  _getCurrentView(): CalendarView {
    const views = this._pickers.getAll();
    return (
      views[this._iMode - 1] ??
      this._months.find(this._getFocusedDate()) ??
      this._months.getAll()[0]
    );
  }

  _getMonthPicker(): MonthPicker {
    return this._pickers.months;
  }

  _getYearPicker(): YearPicker {
    return this._pickers.years;
  }

  _getYearRangePicker(): YearRangePicker {
    return this._pickers.yearRanges;
  }

  /** The days that the current view covers. */
  _getShownSpan(): DaySpan {
    return this._iMode === 0 ? this._months.getShown() : this._pickers.getShownSpan();
  }

  /** The year that is shown, or the years of the page. */
  _getYearString(): string {
    const span = this._getShownSpan();
    return this._iMode >= 2 ? dayTexts.yearRange(span) : dayTexts.year(span.start);
  }

  /** All days of the grids, with those of the months before and after. */
  _getVisibleDays(): DayDate[] {
    const { start } = this._months.getShown();
    return this._months
      .getAll()
      .flatMap((month, index) => month._getDaysFor(start.startOfMonth(index)));
  }

  _updateHeader(): void {
    this._setHeaderText();
    this._enableArrows(...calendarHeader.getArrows(this));
  }

  // the focused day

  /** The stored day itself. At first it is the first selected one, else today. */
  _getFocusedDate(): DayDate {
    this._oFocusedDate ??= this._toAllowedDay(this.getSelectedDates()[0]?.getStartDate());
    return this._oFocusedDate;
  }

  /** Stores a copy within the limits. */
  _setFocusedDate(day: DayDate): void {
    this._oFocusedDate = this._toAllowedDay(day);
  }

  /** With `inPlace`, a grid that shows the day takes the focus, and the months stay. */
  _focusDate(day: DayDate, otherMonth = false, keepStartDate = false, inPlace = false): void {
    const tellsStart = this._focusDateExtend?.(day, otherMonth, keepStartDate);
    this._setFocusedDate(day);
    const focused = this._getFocusedDate();
    const month = inPlace && !this._focusDateExtend ? this._months.find(focused) : undefined;

    if (month) {
      month._focus.focusDay(focused);
    } else if (otherMonth || !focused.isSame(day)) {
      this._renderMonth(keepStartDate);
      this._addMonthFocusDelegate();
      // at once: a fast key would still pick a day of the month before
      this._months.find(focused)?.rerender();
    }
    if (tellsStart) {
      this.fireStartDateChange();
    }
  }

  /** Shows the months from the focused day on. Another first month is told, unless `keepStartDate`. */
  _renderMonth(keepStartDate = false): void {
    const first = this._months.getFirstFor(this._getFocusedDate());
    const isNew = !first.isSame(this._toldStart);
    this._toldStart = first;
    this._months.show(first);
    this._updateHeader();
    if (isNew && !keepStartDate) {
      this.fireStartDateChange();
    }
  }

  /** The focused day takes the focus after the next rendering of its grid. */
  _addMonthFocusDelegate(): void {
    const holder = this._months.find(this._getFocusedDate());
    for (const month of this._months.getAll()) {
      month._focus.isPending = month === holder;
    }
  }

  // calendars and special dates

  _getPrimaryCalendarType(): CalendarType {
    return this.getPrimaryCalendarType() ?? Formatting.getCalendarType();
  }

  /** None where it would repeat the primary one. */
  _getSecondaryCalendarType(): CalendarType | null {
    const type = this.getSecondaryCalendarType();
    return type === this._getPrimaryCalendarType() ? null : type;
  }

  /** A new day in the primary calendar; by default today. */
  _toDay(date?: Date | DayDate | null): DayDate {
    return DayDate.from(date, this._getPrimaryCalendarType());
  }

  _toAllowedDay(date?: Date | DayDate | null): DayDate {
    return this._toDay(date).clamp(this._oMinDate, this._oMaxDate);
  }

  /** Its special dates are shown in place of the calendar's own. */
  _setSpecialDatesControlOrigin(origin: SpecialDatesOrigin | undefined): void {
    this._specialDatesOrigin = origin;
  }

  _getSpecialDates(): SpecialDateItem[] {
    const parent: MonthParent | null = this.getParent();
    return (
      (this._specialDatesOrigin ?? parent)?._getSpecialDates?.() ??
      SpecialDateItem.withNonWorkingDays(this.getSpecialDates())
    );
  }

  /** Marks only the special dates of one type or colour; without a filter, all. */
  _setTypeFilter(filter: TypeFilter | undefined): void {
    this._typeFilter = filter;
    for (const month of this._months.getAll()) {
      month.invalidate();
    }
  }
}

export default Calendar;
