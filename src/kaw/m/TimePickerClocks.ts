/*
 * Edits a time with one clock and one button for each of its parts, of which one clock at a time
 * is active. Parts, clocks and buttons share their order, so one index leads to all three. A
 * change on a clock updates its button, may start the timer that moves on to the next face, and is
 * passed on as a change of the whole panel. Moving to another face goes through _switchClock,
 * which can let the old face fade out first and makes the new one active only after that.
 */
import { Timers } from '../base/util/Timers.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments, EventOf } from '../ui/base/declared.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import animation from './shared/animation.ts';
import getText from './shared/getText.ts';
import { TimePickerClock } from './TimePickerClock.ts';
import TimePickerClocksRenderer from './TimePickerClocksRenderer.ts';
import { type SteppedPart, TimePickerInternals } from './TimePickerInternals.ts';
import { ClockButton } from './timePicker/ClockButton.ts';
import { ClockKeys } from './timePicker/ClockKeys.ts';
import timeParts from './timePicker/timeParts.ts';

/** A time on clock faces, one at a time, under buttons that show the parts and lead to their faces. */
export class TimePickerClocks extends TimePickerInternals {
  static {
    const hidden = { multiple: true, visibility: 'hidden' } as const;
    declareClass(this, 'kaw.m.TimePickerClocks', {
      metadata: {
        library: 'kaw.m',
        properties: { skipAnimation: { type: 'boolean', defaultValue: false } },
        aggregations: {
          _clocks: { type: 'kaw.m.TimePickerClock', ...hidden },
          _buttons: { type: 'kaw.m.timePicker.ClockButton', ...hidden },
        },
      },
      renderer: TimePickerClocksRenderer,
    });
  }

  constructor(...args: Arguments<TimePickerClocks>) {
    super(...args);
  }

  /** The position of the face that is shown. */
  declare _activeClock: number;
  declare _keys: ClockKeys;
  declare _timers: Timers;
  /** Gives up the wait for a face that fades out. */
  declare _stopFading: (() => void) | undefined;

  override init(): void {
    // Both must exist before the base class starts, since building the part controls ends in
    // _stop, which uses them.
    this._keys = new ClockKeys(this);
    this._timers = new Timers();
    super.init();
  }

  override exit(): void {
    // Otherwise a running timer or fade could still call back into the destroyed panel.
    this._stop();
  }

  /** Shows the first face at once. */
  prepareForOpen(): this {
    this._stop();
    this._showClock(0, true);
    return this.setSkipAnimation(true);
  }

  override getFocusDomRef(): HTMLElement | null {
    return this._getButtons()[this._activeClock]?.getFocusDomRef() ?? null;
  }

  override onkeydown(event: ControlEvent): void {
    this._keys.onKeyDown(event);
  }

  override onkeyup(event: ControlEvent): void {
    this._keys.onKeyUp(event);
  }

  _getClocks(): TimePickerClock[] {
    return this.getAggregation('_clocks') ?? [];
  }

  _getButtons(): ClockButton[] {
    return this.getAggregation('_buttons') ?? [];
  }

  _getActiveClock(): TimePickerClock {
    return this._getClocks()[this._activeClock];
  }

  // parts

  override _createPartControls(): void {
    // The new controls get their ids from the letters of the parts, so the old ones have to go
    // first.
    this.destroyAggregation('_clocks').destroyAggregation('_buttons');
    this._parts.forEach((part, index) => {
      this.addAggregation('_clocks', this._createClock(part, index));
      this.addAggregation('_buttons', this._createButton(part, index));
    });
    // Comes after the loop, because _showClock expects a button for each clock.
    this.prepareForOpen();
  }

  override _readPart(index: number): number {
    return this._getClocks()[index].getSelectedValue();
  }

  override _writePart(index: number, value: number): void {
    // By _showValue and not setSelectedValue, so that a time set from code does not come back as a
    // change by the user.
    const clock = this._getClocks()[index]._showValue(value);
    this._getButtons()[index].setText(clock._getStringValue(value));
  }

  override _isPartEnabled(index: number): boolean {
    return this._getClocks()[index].getEnabled();
  }

  override _enablePart(index: number, isEnabled: boolean): void {
    this._getClocks()[index].setEnabled(isEnabled);
    this._getButtons()[index].setEnabled(isEnabled);
  }

  /** A face counts from 1, and has 0 in the place of its last item. */
  _createClock(
    { letter, min, max, step, prependZero }: SteppedPart,
    index: number,
  ): TimePickerClock {
    const support2400 = letter === 'H' && this._allows24();
    // Minutes from 0 to 59 become items 1 to 60, the last of which stands for 0. Hours from 1 to
    // 12 stay as they are. Where 24:00 is allowed, the clock itself swaps 0 and 24 at the top and
    // needs no replacement.
    const endsWithZero = min === 0 && !support2400;
    return new TimePickerClock(this.getId(`clock${letter}`), {
      itemMin: 1,
      itemMax: endsWithZero ? max + 1 : max,
      lastItemReplacement: endsWithZero ? 0 : -1,
      valueStep: step,
      prependZero,
      support2400,
      change: (event) => this._onClockChange(event, index),
    });
  }

  _createButton({ letter, min, max }: SteppedPart, index: number): ClockButton {
    const button = new ClockButton(this.getId(`button${letter}`), {
      min,
      max,
      tooltip: getText(timeParts.getLabelKey(letter)),
      press: () => this._switchClock(index, !this.getSkipAnimation()),
    });
    // Reaching a button by keyboard is enough to show its face.
    button.addEventDelegate({ onfocusin: () => this._switchClock(index, true) });
    return button;
  }

  _onClockChange(event: EventOf<TimePickerClock, 'change'>, index: number): void {
    const button = this._getButtons()[index].setText(event.getParameter('stringValue'));
    // The hours alone can become 24, which decides whether the other parts can be used, so the
    // rule is applied before anyone hears of the change.
    if (index === 0 && this._allows24()) {
      this._keys.reset();
      this._applyHoursRule();
      button.focus();
    }
    if (event.getParameter('finalChange')) {
      // The wait goes by a timer, which _stop cancels when the user goes to another face
      // meanwhile.
      this._timers.restart('next', () => this._switchNextClock(false, true));
    }
    this.fireChange();
  }

  // faces

  /** At 24 o'clock there is no other face to go to. */
  _switchNextClock(wrap: boolean, animated: boolean): void {
    this._switchClock(this._findNextPart(this._activeClock, wrap), animated);
  }

  _switchClock(index: number, animated: boolean): void {
    if (index === this._activeClock || !this._isPartEnabled(index)) {
      return;
    }
    const leaving = this._getActiveClock();
    // Without animation, or while the old face is not rendered, there is no number to wait for and
    // the new face appears at once.
    const number = animated ? leaving.getDomRef()?.querySelector('.kawMTPCNumber') : null;
    const arrive = () => {
      // The face has to be active before its button gets the focus: the focus calls _switchClock
      // again, which then returns at its first check instead of starting over.
      this._showClock(index, !number);
      this._getButtons()[index].focus();
    };
    // Ends an earlier fade that is still under way. Until a fade ends, _activeClock is still the
    // old face, so a quick move from 0 to 1 to 2 leaves face 0 both times and arrives just at 2.
    this._stop();
    this.setProperty('skipAnimation', false, true);
    if (number) {
      leaving.setSkipAnimation(false).setFadeOut(true);
      // how long it takes is asked of the styles at once, before the next rendering
      leaving.getDomRef()?.classList.remove('kawMTPCSkipAnimation');
      leaving.getDomRef()?.classList.add('kawMTPCFadeOut');
      this._stopFading = animation.whenEnded(number, arrive);
    } else {
      arrive();
    }
  }

  _stop(): void {
    this._keys.reset();
    this._timers.stopAll();
    this._stopFading?.();
  }

  _showClock(active: number, skipAnimation: boolean): void {
    const buttons = this._getButtons();
    this._activeClock = active;
    this._getClocks().forEach((clock, index) => {
      const isActive = index === active;
      // All faces are reset, so the one that has faded out does not keep that state for its next
      // turn.
      clock
        .setFadeOut(false)
        .setFadeIn(isActive)
        .setSkipAnimation(isActive && skipAnimation);
      buttons[index].setPressed(isActive);
    });
  }
}
export default TimePickerClocks;
