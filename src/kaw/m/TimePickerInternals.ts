/**
 * What the clocks and the inputs of time pickers share: a row of the parts that the display format has,
 * the switch between the halves of the day, and the rule that 24 o'clock has no minutes and seconds.
 */
import Formatting from '../base/i18n/Formatting.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import followLanguage from '../ui/core/followLanguage.ts';
import { DateFormat } from '../ui/core/format/DateFormat.ts';
import { Locale } from '../ui/core/Locale.ts';
import { LocaleData } from '../ui/core/LocaleData.ts';
import { Button } from './Button.ts';
import boundType from './datePicker/boundType.ts';
import fieldDates, { type OptionalDate } from './datePicker/fieldDates.ts';
import formatStyles from './datePicker/formatStyles.ts';
import { SegmentedButton } from './SegmentedButton.ts';
import { SegmentedButtonItem } from './SegmentedButtonItem.ts';
import getText from './shared/getText.ts';
import hours24 from './timePicker/hours24.ts';
import timeParts, { type PartLetter, type TimePart } from './timePicker/timeParts.ts';

export interface SteppedPart extends TimePart {
  step: number;
}

/** The minutes and seconds that come back when the hours leave 24. */
export type RememberedParts = Record<'M' | 'S', number>;

/** The properties that the inner controls are made from. */
const SHAPING = new Set(['displayFormat', 'localeId', 'support2400', 'minutesStep', 'secondsStep']);

export abstract class TimePickerInternals extends Control {
  static {
    const hidden = { multiple: false, visibility: 'hidden' } as const;
    declareClass(this, 'kaw.m.TimePickerInternals', {
      metadata: {
        abstract: true,
        library: 'kaw.m',
        properties: {
          value: { type: 'string', group: 'Data', defaultValue: '' },
          valueFormat: { type: 'string', defaultValue: 'medium' },
          displayFormat: { type: 'string', defaultValue: 'medium' },
          localeId: { type: 'string', defaultValue: '' },
          support2400: { type: 'boolean', defaultValue: false },
          minutesStep: { type: 'int', defaultValue: 1 },
          secondsStep: { type: 'int', defaultValue: 1 },
          showCurrentTimeButton: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          _buttonAmPm: { type: 'kaw.m.SegmentedButton', ...hidden },
          _nowButton: { type: 'kaw.m.Button', ...hidden },
        },
        events: {
          /** A part or the half of the day is another. */
          change: {},
        },
      },
      renderer: null,
    });
  }

  constructor(...args: Arguments<TimePickerInternals>) {
    super(...args);
  }

  /** In the order of their controls. */
  declare _parts: SteppedPart[];
  declare _remembered: RememberedParts;

  /** Replaces the controls of the parts. */
  abstract _createPartControls(): void;
  abstract _readPart(index: number): number;
  abstract _writePart(index: number, value: number): void;
  abstract _isPartEnabled(index: number): boolean;
  abstract _enablePart(index: number, isEnabled: boolean): void;

  override init(): void {
    this._remembered = { M: 0, S: 0 };
    const now = new Button(this.getId('now'), {
      icon: 'kaw-icon://present',
      type: 'Transparent',
      visible: false,
      press: () => {
        this._setTimeValues();
        this.fireChange();
      },
    });
    followLanguage(now, () => now.setTooltip(getText('TIMEPICKER_TOOLTIP_NOW')));
    this.setAggregation('_nowButton', now.addStyleClass('kawMTPNow'));
    this._createControls();
    this._showTime(fieldDates.copy(), false);
  }

  override setProperty(name: string, value: unknown, suppressInvalidate?: boolean): this {
    const former = this.getProperty(name);
    super.setProperty(name, value, suppressInvalidate);
    if (name === 'showCurrentTimeButton') {
      this.getAggregation('_nowButton')?.setVisible(this.getShowCurrentTimeButton());
    } else if (SHAPING.has(name) && former !== this.getProperty(name)) {
      const [time, isAt24] = [this.getTimeValues(), this._isAt24()];
      this._createControls();
      this._showTime(time, isAt24);
    }
    return this;
  }

  /** A text that is no time is stored, and changes no part. */
  setValue(given: string | null | undefined): this {
    const formatter = this._getFormatter();
    const { pattern } = formatter.oFormatOptions;
    const validated: string = this.validateProperty('value', given);
    const text = this._isAt24() ? hours24.fromZero(validated, pattern) : validated;
    const date = formatter.parse(hours24.toZero(text, pattern), false);
    this.setProperty('value', text, true);
    if (date) {
      this._setTimeValues(date, hours24.isIn(text, pattern));
    }
    return this;
  }

  /** The chosen time on the present day, 24:00 as its midnight. Parts that aren't shown are those of now. */
  getTimeValues(): Date {
    return this._applyTo(fieldDates.copy());
  }

  /** Gives a date the parts that are shown. */
  _applyTo(date: Date): Date {
    const values = { H: date.getHours(), M: date.getMinutes(), S: date.getSeconds() };
    this._parts.forEach(({ letter }, index) => {
      values[letter] = this._readPart(index);
    });
    const dayHalves = this._getFormatButton();
    if (dayHalves) {
      values.H = (values.H % 12) + (dayHalves.getSelectedItem() === this.getId('pm') ? 12 : 0);
    }
    date.setHours(values.H % 24, values.M, values.S);
    return date;
  }

  /** No date means now. Throws for anything else that is no valid date. */
  _setTimeValues(given?: OptionalDate, isAt24 = false): void {
    fieldDates.check(given, this);
    const date = fieldDates.copy(given);
    if (!isAt24) {
      this.setProperty('value', String(this._getFormatter().format(date, false)), true);
    }
    this._showTime(date, isAt24);
  }

  _isAt24(): boolean {
    return this._allows24() && this._readPart(0) === 24;
  }

  _allows24(): boolean {
    const [hours] = this._parts;
    return hours?.letter === 'H' && hours.min === 0 && hours.max === 24;
  }

  /** At 24 o'clock minutes and seconds are 0 and disabled; at any other hour they are back. */
  _applyHoursRule(): void {
    const isAt24 = this._isAt24();
    this._parts.forEach(({ letter }, index) => {
      if (letter !== 'H' && this._isPartEnabled(index) === isAt24) {
        if (isAt24) {
          this._remembered[letter] = this._readPart(index);
        }
        this._writePart(index, isAt24 ? 0 : this._remembered[letter]);
        this._enablePart(index, !isAt24);
      }
    });
  }

  /** The next part that is enabled; without one, the same. */
  _findNextPart(from: number, wrap: boolean): number {
    const indexes = [...this._parts.keys()];
    const others = [...indexes.slice(from + 1), ...(wrap ? indexes.slice(0, from) : [])];
    return others.find((index) => this._isPartEnabled(index)) ?? from;
  }

  _indexOf(letter: PartLetter): number {
    return this._parts.findIndex((part) => part.letter === letter);
  }

  /** The switch between the halves of the day, where the format has them. */
  _getFormatButton(): SegmentedButton | null {
    return this.getAggregation('_buttonAmPm');
  }

  /** By the keys "a" and "p". Answers whether the key was one of them. */
  _chooseDayHalf(key: string | undefined): boolean {
    const dayHalves = /^[ap]$/i.test(key ?? '') ? this._getFormatButton() : null;
    if (dayHalves) {
      dayHalves.setSelectedItem(this.getId(`${key?.toLowerCase()}m`));
      this.fireChange();
    }
    return !!dayHalves;
  }

  _getFormatter(): DateFormat {
    const options = { pattern: this._toPattern(this.getValueFormat()), strictParsing: true };
    return (
      boundType.getFormat(this) ??
      DateFormat.getTimeInstance({ ...options, calendarType: 'Gregorian' }, this._getLocale())
    );
  }

  _toPattern(format: string): string {
    const style = format || 'medium';
    return formatStyles.isStyle(style) ? this._getLocaleData().getTimePattern(style) : style;
  }

  _getLocale(): Locale {
    return new Locale(this.getLocaleId() || Formatting.getLanguageTag());
  }

  _getLocaleData(): LocaleData {
    return LocaleData.getInstance(this._getLocale());
  }

  _createControls(): void {
    const pattern = this._toPattern(this.getDisplayFormat());
    const steps = { H: 1, M: this.getMinutesStep(), S: this.getSecondsStep() };
    this._parts = timeParts.of(pattern).map((part) => ({
      ...part,
      max: part.max === 23 && this.getSupport2400() ? 24 : part.max,
      step: Math.max(1, steps[part.letter]),
    }));
    this._createPartControls();

    this.destroyAggregation('_buttonAmPm');
    if (this._parts[0]?.max <= 12 && timeParts.hasDayPeriod(pattern)) {
      const texts = this._getLocaleData().getDayPeriods('abbreviated');
      const items = ['am', 'pm'].map(
        (key, index) => new SegmentedButtonItem(this.getId(key), { key, text: texts[index] }),
      );
      const selectionChange = () => this.fireChange();
      this.setAggregation(
        '_buttonAmPm',
        new SegmentedButton(this.getId('format'), {
          items,
          selectionChange,
          tooltip: texts.join(' / '),
        }),
      );
    }
  }

  _showTime(date: Date, wants24: boolean): void {
    const isAt24 = wants24 && this._allows24();
    const values = isAt24
      ? { H: 24, M: 0, S: 0 }
      : { H: date.getHours(), M: date.getMinutes(), S: date.getSeconds() };
    this._getFormatButton()?.setSelectedItem(this.getId(values.H < 12 ? 'am' : 'pm'));
    this._parts.forEach(({ letter, min, max }, index) => {
      const value = max <= 12 ? values[letter] % 12 : values[letter];
      this._enablePart(index, letter === 'H' || !isAt24);
      this._writePart(index, value < min ? max : value);
    });
  }
}
export default TimePickerInternals;
