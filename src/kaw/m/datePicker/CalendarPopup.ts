/** The popup of a date picker: a calendar of days, months or years, as the display format asks. */
import Log from '../../base/Log.ts';
import focusWithoutKeyboard from '../../ui/dom/focusWithoutKeyboard.ts';
import { Calendar } from '../../ui/unified/Calendar.ts';
import { DateRangeItem } from '../../ui/unified/DateRangeItem.ts';
import { CustomMonthPicker } from '../../ui/unified/internal/CustomMonthPicker.ts';
import { CustomYearPicker } from '../../ui/unified/internal/CustomYearPicker.ts';
import type { DatePicker, DateUnit } from '../DatePicker.ts';
import { Popover } from '../Popover.ts';
import type { ResponsivePopover } from '../ResponsivePopover.ts';
import deviceKind from '../shared/deviceKind.ts';
import createPickerPopover from './createPickerPopover.ts';
import fieldDates from './fieldDates.ts';

/**
 * Pairs each unit with the control built for it and the text key that names the popup.
 * `createCalendar` and the popover's name callback read the same entry, so a further unit needs
 * both.
 */
const KINDS = {
  day: { Kind: Calendar, nameKey: 'DATEPICKER_POPOVER_ACCESSIBLE_NAME' },
  month: { Kind: CustomMonthPicker, nameKey: 'DATEPICKER_MONTH_POPOVER_ACCESSIBLE_NAME' },
  year: { Kind: CustomYearPicker, nameKey: 'DATEPICKER_YEAR_POPOVER_ACCESSIBLE_NAME' },
};

export class CalendarPopup<Field extends DatePicker = DatePicker> {
  /** There from the first opening. */
  calendar!: Calendar;

  protected readonly field: Field;
  protected readonly popover: ResponsivePopover;
  /**
   * The unit that the present calendar was built for. Undefined until the first opening, which is
   * what makes `prepareCalendar` build one then.
   */
  private unit: DateUnit | undefined;
  /**
   * One item serves all navigate events, so a handler that keeps it sees the range change with the
   * next navigation.
   */
  private readonly visibleRange = new DateRangeItem();

  constructor(
    field: Field,
    okKey = 'DATEPICKER_SELECTION_CONFIRM',
    cancelKey = 'DATEPICKER_SELECTION_CANCEL',
  ) {
    this.field = field;
    this.popover = createPickerPopover(field, {
      okKey,
      cancelKey,
      // Asked before each opening, because the unit may have changed since the last one.
      getNameKey: () => KINDS[this.unit ?? 'day'].nameKey,
      onOK: () => this.commit(),
    });
  }

  destroy(): void {
    // The popover is not destroyed here: `createPickerPopover` has put it into the field's
    // `_popup` aggregation.
    this.visibleRange.destroy();
  }

  isOpen(): boolean {
    return this.popover.isOpen();
  }

  open(): void {
    const { field, popover } = this;
    // The order matters: `fill` needs the calendar, and the popup with clocks also needs their
    // formats from `prepareFrame` before its `show` sets their time. The navigate event comes
    // last, so that it reports the span of the date just filled in.
    this.prepareCalendar();
    this.prepareFrame();
    this.calendar._closePickers();
    this.fill();
    popover.setInitialFocus(this.calendar).openBy(field);
    this.fireNavigate(true);
  }

  close(): void {
    this.popover.close();
  }

  /** The field's bounds or special dates may have changed. */
  refresh(): void {
    // A closed popup needs nothing, since `open` hands on the bounds anew through `fill`.
    if (this.isOpen()) {
      this.handOnBounds();
      this.calendar.invalidate();
    }
  }

  /** The user has committed a text. */
  followField(): void {
    if (this.isOpen()) {
      // An invalid text passes null and not undefined, which would bring in the default of `fill`,
      // the field's own date. With null nothing is selected and OK is disabled.
      this.fill(this.field.isValidValue() ? this.field.getDateValue() : null);
    }
  }

  // what the popup with clocks overrides

  protected place(calendar: Calendar): void {
    this.popover.addContent(calendar).addStyleClass('kawMRPCalendar');
  }

  protected prepareFrame(): void {
    const { popover } = this;
    popover._getButtonFooter().setVisible(this.waitsForOK());
    popover._oControl.toggleStyleClass('kawMLandscapePadding', this.waitsForOK());
  }

  /**
   * Decides whether a selection only enables OK or commits and closes at once. The footer follows
   * the same answer, so a popup that waits also shows the button.
   */
  protected waitsForOK(): boolean {
    return this.field.getShowFooter();
  }

  /** Answers the date that is shown for a date of the field. */
  protected show(date: Date): Date {
    this.calendar.displayDate(date);
    return date;
  }

  protected getChosenDate(): Date | undefined {
    const date = this.calendar.getSelectedDates()[0]?.getStartDate();
    // With a minimum of 10 May, a start date of 1 May comes back as the start of 10 May.
    return date ? this.field._bounds.clamp(date) : undefined;
  }

  private prepareCalendar(): void {
    const { field } = this;
    const unit = field._getPickedUnit();
    // An unknown unit counts as a day, so the warning comes only when a calendar is built for it,
    // and not at each opening.
    if (this.unit !== (unit ?? 'day')) {
      if (!unit) {
        Log.warning('Not valid date pattern! Default Calendar constructor function is returned');
      }
      this.unit = unit ?? 'day';
      // The old calendar goes first, because its successor takes the same id.
      this.calendar?.destroy();
      this.calendar = this.createCalendar(this.unit);
      this.place(this.calendar);
    }
    // Set at each opening, since a calendar that is kept would otherwise stay with the settings of
    // an earlier one.
    this.calendar
      .setPrimaryCalendarType(field._getCalendarType())
      .setSecondaryCalendarType(field.getSecondaryCalendarType())
      .setCalendarWeekNumbering(field.getCalendarWeekNumbering())
      .setShowCurrentDateButton(field.getShowCurrentDateButton())
      .setLegend(field.getLegend())
      .toggleStyleClass('kawUiSizeCompact', !!field.getDomRef()?.closest('.kawUiSizeCompact'));
  }

  private createCalendar(unit: DateUnit): Calendar {
    const calendar = new KINDS[unit].Kind(this.field.getId('cal'), {
      select: () => (this.waitsForOK() ? this.enableOK(true) : this.commit()),
      cancel: () => this.close(),
      startDateChange: () => this.fireNavigate(false),
    });
    calendar.attachEvent('_renderMonth', () => this.reposition());
    calendar._bSkipCancelButtonRendering = true;
    calendar._setSpecialDatesControlOrigin(this.field);
    calendar.addEventDelegate({ onAfterRendering: () => this.onCalendarRendered() });
    return calendar;
  }

  /** Another view or month has another size. */
  private reposition(): void {
    const inner = this.popover._oControl;
    if (this.isOpen() && inner instanceof Popover) {
      inner._reposition();
    }
  }

  /** The focus waits for the opening: before it, a popup around the field takes this one for a stranger. */
  private onCalendarRendered(): void {
    this.reposition();
    const hasOpened = this.popover._getPopup().getOpenState() === 'OPEN';
    // A focus that is already inside the popup, such as on a button, is left where it is.
    if (hasOpened && !this.popover.getDomRef()?.contains(document.activeElement)) {
      this.calendar.focus();
    }
  }

  private fill(date = this.field.getDateValue()): void {
    const { field, calendar } = this;
    // A date outside the bounds is not selected. With a minimum of 10 May and a field date of 3
    // May, the calendar starts from the initial focused date, or from now without one, moved to 10
    // May if that is earlier. OK stays disabled.
    const isSelected = !!date && field._bounds.contains(date);
    const wanted = isSelected ? date : fieldDates.copy(field.getInitialFocusedDateValue());

    // the day first: the calendar minds bounds that leave out the day which it shows
    calendar.setMinDate(null).setMaxDate(null).destroySelectedDates();
    // The selection takes the answer of `show` and not `wanted`: in the field's time zone a moment
    // may fall on another day.
    const startDate = this.show(field._bounds.clamp(wanted));
    this.handOnBounds();
    if (isSelected) {
      calendar.addSelectedDate(new DateRangeItem({ startDate }));
    }
    this.enableOK(isSelected);
  }

  private handOnBounds(): void {
    this.calendar.setMinDate(this.field.getMinDate()).setMaxDate(this.field.getMaxDate());
  }

  private enableOK(isEnabled: boolean): void {
    this.popover.getBeginButton()?.setEnabled(isEnabled);
  }

  private commit(): void {
    const { field } = this;
    const date = this.getChosenDate();
    const isChange = !!date && field._commitDate(date);
    // The field may have been destroyed while the date was committed, and then neither the popup
    // nor the focus may be touched. Without a chosen date nothing is committed, but the popup
    // still closes.
    if (!field.isDestroyed()) {
      this.close();
      if (isChange || deviceKind.isDesktop()) {
        focusWithoutKeyboard(field.getFocusDomRef(), () => field.focus());
      }
    }
  }

  private fireNavigate(afterPopupOpened: boolean): void {
    const { calendar, visibleRange: dateRange } = this;
    const { start, end } = calendar._getShownSpan();
    const days = calendar._iMode === 0 ? calendar._getVisibleDays() : [start, end];
    // `days` is either the list of visible days or just the two ends of the span. Its first and
    // last entries serve both.
    dateRange._setDays(days[0], days.at(-1));
    this.field.fireNavigate({ dateRange, afterPopupOpened });
  }
}

export default CalendarPopup;
