/*
 * Holds one number as the selected value of a ring and lets it be stepped, toggled or picked by
 * pointer. Items are positions on the ring, values are what they stand for, and the two can differ
 * only at the last item, which _getValueOf translates. Steps and the toggle go through
 * setSelectedValue, which stores the value by _showValue and then fires change. An owner that sets
 * a value without wanting the event calls _showValue itself.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import TimePickerClockRenderer from './TimePickerClockRenderer.ts';
import { ClockPointer } from './timePicker/ClockPointer.ts';
import timeParts from './timePicker/timeParts.ts';
import './library.ts';

/** One clock face: a ring of numbers with the last at the top. */
export class TimePickerClock extends Control {
  static {
    const off = { type: 'boolean', defaultValue: false } as const;
    declareClass(this, 'kaw.m.TimePickerClock', {
      metadata: {
        library: 'kaw.m',
        properties: {
          enabled: { type: 'boolean', defaultValue: true },
          selectedValue: { type: 'int', defaultValue: -1 },
          hoveredValue: { type: 'int', defaultValue: -1 },
          itemMin: { type: 'int', defaultValue: 1 },
          itemMax: { type: 'int', defaultValue: 12 },
          valueStep: { type: 'int', defaultValue: 1 },
          /** The value of the last item; -1 leaves it its own. */
          lastItemReplacement: { type: 'int', defaultValue: -1 },
          /** The top is 0 or 24, as the user toggles it. */
          support2400: off,
          prependZero: off,
          fadeIn: off,
          fadeOut: off,
          skipAnimation: off,
        },
        events: {
          /** A final change is the release of the pointer. */
          change: { parameters: { value: 'int', stringValue: 'string', finalChange: 'boolean' } },
        },
      },
      renderer: TimePickerClockRenderer,
    });
  }

  constructor(...args: Arguments<TimePickerClock>) {
    super(...args);
  }

  declare _pointer: ClockPointer;
  /** The top of a face that allows 24:00 shows 24, not 0. */
  declare _shows24: boolean;

  override init(): void {
    this._pointer = new ClockPointer(this);
    this._shows24 = false;
  }

  override exit(): void {
    this._pointer.destroy();
  }

  setSelectedValue(given: number, finalChange = false): this {
    // 0 is taken as the last item, so a face of 60 with replacement 0 turns both 0 and 60 into 0,
    // and a plain face of 12 turns 0 into 12. Where 24:00 is allowed, 0 and 24 are different times
    // and stay as given.
    const value = this.getSupport2400() ? given : this._getValueOf(given || this.getItemMax());
    this._showValue(value).fireChange({
      value,
      stringValue: this._getStringValue(value),
      finalChange,
    });
    return this;
  }

  /** To the next multiple of the step, and round the top. */
  modifyValue(increase: boolean): void {
    const step = this.getValueStep();
    // Steps stay with the midnight that the top shows: 0 to 23 while it is 0, itemMin to itemMax
    // while it is 24. Changing from one to the other is left to _toggle2400.
    const isFromZero = this.getSupport2400() && !this._shows24;
    const [min, max] = isFromZero ? [0, 23] : [this.getItemMin(), this.getItemMax()];
    const selected = this.getSelectedValue();
    const current = selected === this.getLastItemReplacement() ? max : selected;
    // With step 5, 7 goes up to 10 and down to 5. On a face of 60, the value 0 counts as 60: up
    // gives 65, which wraps to 5, and down gives 55.
    const next = step * (increase ? Math.floor(current / step) + 1 : Math.ceil(current / step) - 1);

    if (next > max) {
      this.setSelectedValue(this.getSupport2400() ? min : next - max);
    } else {
      this.setSelectedValue(next < min ? max : next);
    }
  }

  /** Tells nobody. */
  _showValue(value: number): this {
    // Other hours leave the top as it is, so a step from 24 back to 23 still shows 24 there.
    if (value % 24 === 0) {
      this._shows24 = value === 24;
    }
    return this.setProperty('selectedValue', value);
  }

  _toggle2400(): void {
    this.setSelectedValue(this._shows24 ? 0 : 24);
  }

  _getValueOf(item: number): number {
    if (item !== this.getItemMax()) {
      return item;
    }
    if (this.getSupport2400()) {
      return this._shows24 ? item : 0;
    }
    return this.getLastItemReplacement() < 0 ? item : this.getLastItemReplacement();
  }

  _getStringValue(value: number): string {
    return timeParts.toText(value, this.getPrependZero());
  }

  /** Degrees from one item to the next. */
  _getAngleStep(): number {
    // A ring of 12 items has 30 degrees between them, one of 60 has 6.
    return 360 / (this.getItemMax() - this.getItemMin() + 1);
  }

  override ontouchstart(event: ControlEvent): void {
    this._pointer.down(event);
  }

  override ontouchmove(event: ControlEvent): void {
    this._pointer.move(event);
  }

  override ontouchend(event: ControlEvent): void {
    this._pointer.up(event);
  }

  override ontouchcancel(): void {
    this._pointer.cancel();
  }

  override onmouseout(): void {
    this.setHoveredValue(-1);
  }

  override onAfterRendering(): void {
    this._pointer.listenTo(this.getDomRef());
  }
}
export default TimePickerClock;
