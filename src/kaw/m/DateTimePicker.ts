import Localization from '../base/i18n/Localization.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { DateFormat, type DateFormatOptions } from '../ui/core/format/DateFormat.ts';
import type { Locale } from '../ui/core/Locale.ts';
import { LocaleData } from '../ui/core/LocaleData.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { CompositeBinding } from '../ui/model/CompositeBinding.ts';
import type { DateTimeWithTimezone } from '../ui/model/odata/type/DateTimeWithTimezone.ts';
import { DatePicker } from './DatePicker.ts';
import DateTimePickerRenderer from './DateTimePickerRenderer.ts';
import boundType from './datePicker/boundType.ts';
import type { CalendarPopup } from './datePicker/CalendarPopup.ts';
import type { OptionalDate } from './datePicker/fieldDates.ts';
import formatStyles from './datePicker/formatStyles.ts';
import type { ResponsivePopover } from './ResponsivePopover.ts';

const ZONED_TYPE = 'kaw.ui.model.odata.type.DateTimeWithTimezone';

/** A field for a day with its time, in the configured time zone or another. Its formats may be "medium/short". */
export class DateTimePicker extends DatePicker {
  static {
    declareClass(this, 'kaw.m.DateTimePicker', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** Without it, the zone that is bound with the value, else the configured one. */
          timezone: { type: 'string', defaultValue: '' },
          /** Until it is set, a zone that is bound with the value is shown as its type says. */
          showTimezone: { type: 'boolean', defaultValue: false },
          minutesStep: { type: 'int', defaultValue: 1 },
          secondsStep: { type: 'int', defaultValue: 1 },
          showCurrentTimeButton: { type: 'boolean', defaultValue: false },
          /** Of the clocks. */
          localeId: { type: 'string', defaultValue: '' },
        },
      },
      renderer: DateTimePickerRenderer,
    });
  }

  constructor(...args: Arguments<DateTimePicker>) {
    super(...args);
  }

  declare _oTimezonePopup: ResponsivePopover | undefined;

  // time zone

  /** A bound value may bring another zone to show. */
  override updateProperty(name: string): void {
    if (this._getZonedType()) {
      this.invalidate();
    }
    super.updateProperty(name);
  }

  /**
   * Not before the record is known: the text names a zone, which would take the place of its own, and what a moment
   * is to the service isn't known either.
   */
  override getEditable(): boolean {
    const isYetToCome = this._getZonedBinding()?.getRawValue().includes(undefined);
    return this.getProperty('editable') && !isYetToCome;
  }

  /** The moment stays the same. But a text of a record names its hour in the zone of that, which may come later. */
  setTimezone(timezone: string | null | undefined): this {
    if ((timezone ?? '') !== this.getTimezone()) {
      const date = this._bValid ? this.getDateValue() : null;
      this.setProperty('timezone', timezone);
      this._oTimezonePopup?.setTitle(this._getTranslatedTimezone());
      if (!this._getZonedType()) {
        this._readBoundValue();
      } else if (date) {
        this._storeDate(date);
      }
    }
    return this;
  }

  _readBoundValue(): void {
    const date = this.isBound('value') && this._readValue();
    if (date) {
      this.setProperty('dateValue', date);
    }
  }

  /** Empty where neither the field nor its binding names one. */
  _getTimezone(): string {
    return this.getTimezone() || this._getZonedBinding()?.getBindings()[1]?.getValue() || '';
  }

  /** A date type of the binding writes its texts in the configured zone, whatever the field's. */
  _getShownTimezone(): string {
    return (!boundType.getFormat(this) && this._getTimezone()) || Localization.getTimezone();
  }

  _getTranslatedTimezone(): string {
    return this._getOwnFormatter(true).getTimezoneName(this._getShownTimezone());
  }

  _getShowTimezone(): boolean {
    const type = this.isPropertyInitial('showTimezone') && this._getZonedType();
    return type ? type.getFormatOptions().showTimezone !== false : this.getShowTimezone();
  }

  _getBoundProperty(): string {
    return this.getBinding('value') ? 'value' : 'dateValue';
  }

  _getZonedType(): DateTimeWithTimezone | undefined {
    const type = boundType.of(this, this._getBoundProperty());
    return type?.isA(ZONED_TYPE) ? (type as DateTimeWithTimezone) : undefined;
  }

  _getZonedBinding(): CompositeBinding | undefined {
    return this._getZonedType() && this.getBinding<CompositeBinding>(this._getBoundProperty());
  }

  _getTimezoneNamePopup(): ResponsivePopover {
    if (!this._oTimezonePopup) {
      this._oTimezonePopup = kaw.ui.requireSync('kaw/m/datePicker/createTimezonePopup')();
      this.addDependent(this._oTimezonePopup);
    }
    return this._oTimezonePopup.setTitle(this._getTranslatedTimezone());
  }

  override ontap({ target }: ControlEvent): void {
    const label = this.getDomRef('timezoneLabel');
    if (label?.contains(target)) {
      this._getTimezoneNamePopup().openBy(label);
    }
  }

  // formats

  override _describeKind() {
    return {
      ...super._describeKind(),
      icon: 'kaw-icon://date-time',
      valuePattern: "yyyy-MM-dd'T'HH:mm:ss",
    };
  }

  /** A value may lack the name of its zone, and a text that is pasted may name another one: its moment counts. */
  override _parseValue(text: string, display = false): Date | null {
    if (boundType.getFormat(this)) {
      return super._parseValue(text, display);
    }
    const readBy = (isDisplay: boolean) =>
      this._getFormatter(isDisplay).parse<[Date | null]>(text, this._getShownTimezone())?.[0];
    const readsBoth = !display || !!this._getZonedType();
    return readBy(display) ?? (readsBoth ? readBy(!display) : null) ?? null;
  }

  override _formatValue(date: OptionalDate, valueFormat = false): string {
    return date && !boundType.getFormat(this)
      ? String(this._getFormatter(!valueFormat).format(date, this._getShownTimezone()))
      : super._formatValue(date, valueFormat);
  }

  /** A value that names only its zone is an empty field. */
  override _judge(date: OptionalDate, text = ''): boolean {
    const isZoneAlone = !!this._getZonedType() && text === this._getTranslatedTimezone();
    return super._judge(date, isZoneAlone ? '' : text);
  }

  override _getFormatOptions(display: boolean): DateFormatOptions {
    const zonedType = boundType.of(this) && this._getZonedType();
    const { calendarType, strictParsing, keepsYear } = super._getFormatOptions(display);
    const showTimezone = !display && !!(zonedType || this._getTimezone());
    const shown = { showDate: true, showTime: true, showTimezone };
    if (zonedType) {
      return {
        calendarType: this._getDisplayCalendarType(),
        strictParsing,
        keepsYear,
        ...zonedType.getFormatOptions(),
        ...shown,
      };
    }

    const format = this._getFormat(display);
    const styles = formatStyles.split(format);
    const localeData = LocaleData.getInstance(this._getLocale());
    const ofStyles = styles && localeData.getCombinedDateTimePattern(...styles, calendarType);
    const pattern =
      ofStyles && showTimezone ? localeData.applyTimezonePattern(ofStyles) : (ofStyles ?? format);
    return { calendarType, strictParsing, keepsYear, pattern, ...shown };
  }

  override _createFormatter(options: DateFormatOptions, locale: Locale): DateFormat {
    return DateFormat.getDateTimeWithTimezoneInstance(options, locale);
  }

  /** For the clocks, which pass over the fields of a date in it. */
  _getTimePattern(): string {
    return this._getFormatter(true).oFormatOptions.pattern;
  }

  override _createPopup(): CalendarPopup {
    return new (kaw.ui.requireSync('kaw/m/datePicker/DateTimePopup'))(this);
  }
}
export default DateTimePicker;
