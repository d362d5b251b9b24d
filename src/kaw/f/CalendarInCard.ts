/*
 * Shows a month, or a picker in its place, under a toolbar with buttons for previous, today, next
 * and the choice of a picker. The button handlers move the inherited calendar and then bring the
 * header up to date. Which view is open is told by _iMode, and the header text, the picker button
 * and the check for today all go by it. The buttons are created in _initializeHeader, which has to
 * run before the overrides that set their texts and states.
 */
import { Button } from '../m/Button.ts';
import { Toolbar } from '../m/Toolbar.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments, Settings } from '../ui/base/declared.ts';
import { ZT5Date } from '../ui/core/date/ZT5Date.ts';
import followLanguage from '../ui/core/followLanguage.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import { Calendar } from '../ui/unified/Calendar.ts';
import CalendarUtils from '../ui/unified/calendar/CalendarUtils.ts';
import dayTexts from '../ui/unified/calendar/dayTexts.ts';
import { DateRangeItem } from '../ui/unified/DateRangeItem.ts';
import CalendarInCardRenderer from './CalendarInCardRenderer.ts';
import getText from './getText.ts';

/** The calendar of a card: one month under a small toolbar. */
export class CalendarInCard extends Calendar {
  static {
    declareClass(this, 'kaw.f.CalendarInCard', {
      metadata: { library: 'kaw.f' },
      renderer: CalendarInCardRenderer,
    });
  }

  declare _buttons: Record<'previous' | 'today' | 'next' | 'picker', Button>;

  constructor(...args: Arguments<CalendarInCard>) {
    super(...args);
  }

  /** The toolbar never abbreviates a month, so no rendering is spent on measuring their names. */
  override init(): void {
    super.init();
    this._pickers.isMeasuring = false;
    this.setProperty('_currentPicker', 'month');
  }

  /**
   * Left empty on purpose: the inherited reaction to a new theme does not run for this calendar.
   */
  override onThemeChanged(): void {}

  override _initializeHeader(): void {
    const toolbarId = this.getId('-Head');
    const button = (settings: Settings<Button>) => new Button({ type: 'Transparent', ...settings });
    this._buttons = {
      previous: button({
        id: `${toolbarId}-PrevBtn`,
        icon: 'kaw-icon://slim-arrow-left',
        press: () => this._handlePrevious(),
      }),
      today: button({
        ariaLabelledBy: labelOf('CALENDAR_NAVIGATE_TO_TODAY'),
        press: () => this._handleTodayPress(),
      }),
      next: button({
        icon: 'kaw-icon://slim-arrow-right',
        press: () => this._handleNext(),
      }),
      picker: button({
        ariaLabelledBy: labelOf('CALENDAR_SELECT_RANGE'),
        press: () => this._handlePickerButtonPress(),
      }),
    };
    const { previous, today, next } = this._buttons;
    followLanguage(previous, () => previous.setTooltip(getText('CALENDAR_BTN_PREV')));
    followLanguage(today, () => today.setText(getText('CALENDAR_TODAY')));
    followLanguage(next, () => next.setTooltip(getText('CALENDAR_BTN_NEXT')));
    // The order of the keys in _buttons is the order in the toolbar, so moving a key moves its
    // button.
    const content = Object.values(this._buttons);
    this.setAggregation(
      'header',
      new Toolbar(toolbarId, { content, ariaLabelledBy: labelOf('CALENDAR_NAVIGATION') }),
    );
  }

  override _setHeaderText(): void {
    // Mode 0 is the month view, whose button reads month and year of the start date; the other
    // modes show a text of years.
    const text =
      this._iMode === 0 ? this._formatPickerText(this.getStartDate()) : this._getYearString();
    this._buttons.picker.setText(text);
    this._buttons.today.setEnabled(!this._dateMatchesVisibleRange());
  }

  override _enableArrows(previous: boolean, next: boolean): void {
    this._buttons.previous.setEnabled(previous);
    this._buttons.next.setEnabled(next);
  }

  /** The focus stays on the picker button, which leads on to the next picker. */
  override _givesFocusToPickers(): boolean {
    return false;
  }

  override _handlePrevious(): void {
    super._handlePrevious();
    // Runs after the inherited step, so that the header is computed from the range that is now
    // shown.
    this._handleArrowNavigation(-1);
  }

  override _handleNext(): void {
    super._handleNext();
    this._handleArrowNavigation(1);
  }

  /** Whether today is selected decides the state of its button. */
  override fireSelect(): boolean {
    // The header comes first, so that listeners to the select event already find the today button
    // in its new state.
    this._updateHeader();
    return super.fireSelect();
  }

  _handlePickerButtonPress(): void {
    // The first press leads from the month to the month picker, and further presses lead to wider
    // pickers.
    if (this._iMode === 0) {
      this._showMonthPicker();
    } else {
      this._showWiderPicker();
    }
    // The pickers do not take the focus here, so the button is given it explicitly.
    this._buttons.picker.focus();
  }

  /** Selects today and shows it, in the view that is open. */
  _handleTodayPress(): void {
    const now = ZT5Date.getInstance();
    const today = this._toDay(now);
    const [selected] = this.getSelectedDates();
    // An existing selection is moved to today instead of adding a second one; a new range is
    // created just where nothing is selected.
    if (selected) {
      selected.setStartDate(now);
    } else {
      this.addSelectedDate(new DateRangeItem().setStartDate(now));
    }
    this._setFocusedDate(today);

    const ranges = this._getYearRangePicker();
    // The range picker gets a date half its size before today, so that today falls in the middle:
    // with a size of 20 and the year 2025 the date lies in 2015. The pickers are prepared after
    // this, since they build on the dates set here.
    ranges.setDate(
      today.inYear(today.getYear() - Math.floor(ranges.getRangeSize() / 2)).toLocalJSDate(),
    );
    this._pickers.prepareYears();
    this._pickers.prepareMonths();

    this._renderMonth(true);
    this._addMonthFocusDelegate();
    this.fireStartDateChange();
    this.fireSelect();
  }

  /** The date of a year picker goes along with its page, so that it tells whether today is shown. */
  _handleArrowNavigation(direction: 1 | -1): void {
    const picker = this._pickers.getPaged();
    if (picker) {
      const day = this._toDay(picker.getDate());
      // Moves by as many years as the picker has on a page: with 20 years, going back adds 12 * -1
      // * 20 = -240 months. The result is then brought into the allowed range.
      const moved = this._toAllowedDay(day.plusMonths(12 * direction * picker.getYears()));
      picker.setProperty('date', moved.toLocalJSDate(), true);
    }
    this._updateHeader();
  }

  /** Month and year; by default those of the selected day. */
  _formatPickerText(date = this.getSelectedDates()[0]?.getStartDate()): string {
    return dayTexts.format(this._toDay(date), 'yMMMM');
  }

  /** Whether the today button has nothing to do. */
  _dateMatchesVisibleRange(): boolean {
    const today = this._toDay();
    const start = this._toDay(this.getStartDate());
    const ranges = this._getYearRangePicker();
    // Indexed by _iMode: the month view and the month picker go by the start date, the year picker
    // by its own date, and the range picker by its middle year.
    const shown = [
      start,
      start,
      this._toDay(this._getYearPicker().getDate()),
      this._toDay(ranges.getDate()).inYear(ranges._getMiddleYear()),
    ][this._iMode];
    // With nothing selected the start date stands in, so in the month view the button stays
    // enabled unless that date is today.
    const selected = this._toDay(this.getSelectedDates()[0]?.getStartDate() ?? start);
    // In a picker it is enough that the month and year match; the month view also needs today to
    // be the selected day.
    return (
      CalendarUtils._isSameMonthAndYear(shown, today) && (this._iMode > 0 || selected.isSame(today))
    );
  }
}

export default CalendarInCard;

/**
 * Yields the id of a shared hidden text, which is what ariaLabelledBy refers to.
 */
function labelOf(key: string): string {
  return InvisibleText.getStaticId('kaw.f', key);
}
