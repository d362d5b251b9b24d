/** The popup of a date-time picker. Calendar and clocks show what the clocks of the field's time zone do. */
import TimezoneUtils from '../../base/i18n/date/TimezoneUtils.ts';
import Localization from '../../base/i18n/Localization.ts';
import { ZT5Date } from '../../ui/core/date/ZT5Date.ts';
import type { Calendar } from '../../ui/unified/Calendar.ts';
import type { DateTimePicker } from '../DateTimePicker.ts';
import { TimePickerClocks } from '../TimePickerClocks.ts';
import { CalendarPopup } from './CalendarPopup.ts';
import { DateTimePopupContent } from './DateTimePopupContent.ts';
import fieldDates from './fieldDates.ts';

export class DateTimePopup extends CalendarPopup<DateTimePicker> {
  private readonly clocks: TimePickerClocks;
  private readonly content: DateTimePopupContent;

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

  protected override show(date: Date): Date {
    const wallClock = transfer(date, this.field._getShownTimezone(), Localization.getTimezone());
    const shown = super.show(this.field._bounds.clamp(wallClock));
    this.clocks._setTimeValues(shown);
    return shown;
  }

  /** Parts that the clocks don't show stay those of the calendar's date. */
  protected override getChosenDate(): Date | undefined {
    const day = super.getChosenDate();
    if (!day) {
      return undefined;
    }
    const wallClock = this.clocks._applyTo(fieldDates.copy(day));
    return this.field._bounds.clamp(
      transfer(wallClock, Localization.getTimezone(), this.field._getShownTimezone()),
    );
  }
}

export default DateTimePopup;

/** The moment at which the clocks of one zone show what those of another show at the date. */
function transfer(date: Date, from: string, to: string): Date {
  if (from === to) {
    return date;
  }
  const wallClock = TimezoneUtils.convertToTimezone(date, from);
  return ZT5Date.getInstance(
    wallClock.getTime() + TimezoneUtils.calculateOffset(wallClock, to) * 1000,
  );
}
