/** The popup of a date-time picker. Calendar and clocks show what the clocks of the field's time zone do. */
import TimezoneUtils from '../../base/i18n/date/TimezoneUtils.ts';
import type { Calendar } from '../../ui/unified/Calendar.ts';
import CalendarUtils from '../../ui/unified/calendar/CalendarUtils.ts';
import type { DateTimePicker } from '../DateTimePicker.ts';
import { TimePickerClocks } from '../TimePickerClocks.ts';
import { CalendarPopup } from './CalendarPopup.ts';
import { DateTimePopupContent } from './DateTimePopupContent.ts';
import fieldDates from './fieldDates.ts';

export class DateTimePopup extends CalendarPopup<DateTimePicker> {
  private readonly clocks: TimePickerClocks;
  private readonly content: DateTimePopupContent;
  /** Left as it is shown, a moment stays the same: also in an hour that comes twice, or on a day beyond the calendar's. */
  private shown: { moment: Date; wallClock: Date } | undefined;

  constructor(field: DateTimePicker) {
    super(field, 'TIMEPICKER_SET', 'TIMEPICKER_CANCEL');
    this.clocks = new TimePickerClocks(field.getId('Clocks'));
    this.content = new DateTimePopupContent(field.getId('PC'), { clocks: this.clocks });
    this.popover.addContent(this.content).addStyleClass('kawMDateTimePopup');
  }

  protected override place(calendar: Calendar): void {
    this.content.setCalendar(calendar);
  }

  protected override prepareFrame(): void {
    const { field } = this;
    const pattern = field._getTimePattern();
    this.content._switchVisibility('date');
    this.clocks
      .setDisplayFormat(pattern)
      .setValueFormat(pattern)
      .setLocaleId(field.getLocaleId())
      .setMinutesStep(field.getMinutesStep())
      .setSecondsStep(field.getSecondsStep())
      .setShowCurrentTimeButton(field.getShowCurrentTimeButton())
      .prepareForOpen();
  }

  protected override waitsForOK(): boolean {
    return true;
  }

  /** Wall clocks are kept in the fields of universal time, which skips no hour, as the configured zone may. */
  protected override show(date: Date): Date {
    const wallClock = TimezoneUtils.convertToTimezone(date, this.field._getShownTimezone());
    const day = this.field._bounds.clamp(CalendarUtils._createLocalDate(wallClock, true));
    this.clocks._setTimeValues(timeOf(wallClock));
    this.shown = { moment: date, wallClock: this.withTimeOfClocks(day) };
    return super.show(day);
  }

  protected override getChosenDate(): Date | undefined {
    const day = super.getChosenDate();
    if (!day) {
      return undefined;
    }
    const wallClock = this.withTimeOfClocks(day);
    if (this.field.getDateValue() && fieldDates.isSame(wallClock, this.shown?.wallClock)) {
      return this.shown?.moment;
    }
    const offset = TimezoneUtils.calculateOffset(wallClock, this.field._getShownTimezone());
    return this.field._bounds.clamp(new Date(wallClock.getTime() + offset * 1000));
  }

  /** Parts that the clocks don't show stay with a time that stays, and are 0 in any other. */
  private withTimeOfClocks(day: Date): Date {
    const wallClock = CalendarUtils._createUTCDate(day, true);
    const present = timeOf(wallClock);
    const isKept =
      !!this.field.getDateValue() &&
      fieldDates.isSame(this.clocks._applyTo(timeOf(wallClock)), present);
    const time = isKept ? present : this.clocks._applyTo(fieldDates.timeOfDay());
    wallClock.setUTCHours(time.getHours(), time.getMinutes(), time.getSeconds(), 0);
    return wallClock;
  }
}

export default DateTimePopup;

function timeOf(wallClock: Date): Date {
  return fieldDates.timeOfDay(
    wallClock.getUTCHours(),
    wallClock.getUTCMinutes(),
    wallClock.getUTCSeconds(),
  );
}
