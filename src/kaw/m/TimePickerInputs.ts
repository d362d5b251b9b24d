import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import FormatUtils from '../ui/core/format/FormatUtils.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import Keys from '../ui/events/KeyCodeTable.ts';
import { Input } from './Input.ts';
import TimePickerInputsRenderer from './TimePickerInputsRenderer.ts';
import { type SteppedPart, TimePickerInternals } from './TimePickerInternals.ts';
import timeParts from './timePicker/timeParts.ts';

/** A time as small inputs for its hours, minutes and seconds. */
export class TimePickerInputs extends TimePickerInternals {
  static {
    declareClass(this, 'kaw.m.TimePickerInputs', {
      metadata: {
        library: 'kaw.m',
        aggregations: { _inputs: { type: 'kaw.m.Input', multiple: true, visibility: 'hidden' } },
      },
      renderer: TimePickerInputsRenderer,
    });
  }

  constructor(...args: Arguments<TimePickerInputs>) {
    super(...args);
  }

  _getInputs(): Input[] {
    return this.getAggregation('_inputs') ?? [];
  }

  override _createPartControls(): void {
    this.destroyAggregation('_inputs');
    this._parts.forEach((part, index) => {
      this.addAggregation('_inputs', this._createInput(part, index));
    });
  }

  /** Whatever has been typed counts as a number of the part's range. */
  override _readPart(index: number): number {
    const part = this._parts[index];
    const typed = Number.parseInt(this._readTyped(index), 10) || 0;
    // where hours begin with 1, hour 0 is the last
    return typed === 0 && part.min === 1 ? part.max : clamp(typed, part);
  }

  /**
   * With plain digits, whatever the keyboard has. Of "14:30", the focus has moved on before the colon,
   * which then begins the next part.
   */
  _readTyped(index: number): string {
    return FormatUtils.normalize(this._getInputs()[index].getValue()).replace(/^\D+/, '');
  }

  /** Whether each part has a number: one that its user has emptied is about to show 0. */
  _isFilled(): boolean {
    return this._parts.every((_, index) => /\d/.test(this._readTyped(index)));
  }

  override _writePart(index: number, value: number): void {
    const { prependZero, letter } = this._parts[index];
    this._getInputs()[index].setValue(timeParts.toText(value, prependZero || letter !== 'H'));
  }

  override _isPartEnabled(index: number): boolean {
    return this._getInputs()[index].getEnabled();
  }

  override _enablePart(index: number, isEnabled: boolean): void {
    this._getInputs()[index].setEnabled(isEnabled);
  }

  /** One step up or down, which stops at the ends of the range. */
  _keyboardUpdateInput(index: number, direction: 1 | -1): void {
    const part = this._parts[index];
    this._writePart(index, clamp(this._readPart(index) + direction * part.step, part));
    this._onPartChanged();
  }

  _switchNextInput(from: number, wrap: boolean): void {
    this._getInputs()[this._findNextPart(from, wrap)].focus();
  }

  _createInput({ letter }: SteppedPart, index: number): Input {
    const input = new Input(this.getId(`input${letter}`), {
      type: 'Tel',
      textAlign: 'Center',
      width: '2.875rem',
      ariaLabelledBy: InvisibleText.getStaticId('kaw.m', timeParts.getLabelKey(letter)),
      liveChange: () => this._onTyped(index),
    });
    input.addEventDelegate({
      onfocusin: () => input.selectText(0),
      onfocusout: () => this._writePart(index, this._readPart(index)),
      onkeydown: (event: ControlEvent) => this._onKey(event, index),
    });
    return input;
  }

  /** The focus moves on once no further digit can follow. */
  _onTyped(index: number): void {
    if (index === 0) {
      this._spreadWholeTime();
    }
    this._joinEveningHour(index);
    const text = this._readTyped(index);
    this._takeAfternoonHour(index, Number(text));
    this._onPartChanged();
    if (text.length > 1 || Number(text) * 10 > this._parts[index].max) {
      this._switchNextInput(index, false);
    }
  }

  /**
   * "14:30" and "2:30 pm" come at once where they are pasted or dictated: by keys, the focus has moved on
   * before the colon.
   */
  _spreadWholeTime(): void {
    const text = FormatUtils.normalize(this._getInputs()[0].getValue());
    const numbers = text.match(/\d\d?(?=(?:\d\d)*(?!\d))/g) ?? [];
    if (numbers.length < 2) {
      return;
    }
    const names = this._getLocaleData().getDayPeriods('abbreviated');
    const named = 'ap'[names.findIndex((name) => text.includes(name))];
    const half = named ?? /([ap])\.?\s?m/i.exec(text)?.[1].toLowerCase();
    const isIn24 = half && !this._chooseDayHalf(half);
    const [hour, ...rest] = numbers.map(Number);
    this._writePart(0, isIn24 ? (hour % 12) + (half === 'p' ? 12 : 0) : hour);
    this._parts.slice(1).forEach((part, index) => {
      this._writePart(index + 1, clamp(rest[index] ?? 0, part));
    });
  }

  /** Where hours count to 12, the 2 of "20:15" has led on to the minutes. */
  _joinEveningHour(index: number): void {
    const [, digit, minutes] = /^([0-3])\D*(\d\d)$/.exec(this._readTyped(index)) ?? [];
    if (index === 1 && digit && this._readPart(0) === 2) {
      this._writePart(index, Number(minutes));
      this._takeAfternoonHour(0, Number(`2${digit}`));
    }
  }

  /** Beside a switch for the halves of the day, many still type 14 for two in the afternoon. */
  _takeAfternoonHour(index: number, hour: number): void {
    const dayHalves = this._getFormatButton();
    if (dayHalves && index === this._indexOf('H') && hour > this._parts[index].max && hour < 24) {
      this._writePart(index, hour - 12);
      dayHalves.setSelectedItem(this.getId('pm'));
    }
  }

  _onKey(event: ControlEvent, index: number): void {
    const { keyCode, key, altKey } = event;
    if ((keyCode === Keys.ARROW_UP || keyCode === Keys.ARROW_DOWN) && !altKey) {
      event.preventDefault();
      this._keyboardUpdateInput(index, keyCode === Keys.ARROW_UP ? 1 : -1);
    } else if (this._chooseDayHalf(key)) {
      event.preventDefault();
    }
  }

  _onPartChanged(): void {
    this._applyHoursRule();
    this.fireChange();
  }
}
export default TimePickerInputs;

function clamp(value: number, { min, max }: SteppedPart): number {
  return Math.min(Math.max(value, min), max);
}
