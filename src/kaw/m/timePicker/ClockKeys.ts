/** The keys of the clocks: digits and arrows set the face that is shown, and Control toggles 0 and 24 o'clock. */
import { Timers } from '../../base/util/Timers.ts';
import FormatUtils from '../../ui/core/format/FormatUtils.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import type { TimePickerClocks } from '../TimePickerClocks.ts';

/** Milliseconds for which a digit waits for a second one. */
const COOL_DOWN = 1000;

export class ClockKeys {
  private readonly panel: TimePickerClocks;
  private readonly timers = new Timers();
  private buffer = '';
  /** The last digit has led to the next face already: a colon behind it leads no further. */
  private hasMovedOn = false;
  /** Control is down, and has not served anything else. */
  private isControlAlone = false;

  constructor(panel: TimePickerClocks) {
    this.panel = panel;
  }

  /** Forgets what was typed, and that Control is down. */
  reset(): void {
    this.timers.stopAll();
    this.buffer = '';
    this.isControlAlone = false;
  }

  onKeyDown(event: ControlEvent): void {
    const { panel } = this;
    const { keyCode } = event;
    const key = FormatUtils.normalize(event.key ?? '');
    this.isControlAlone = keyCode === Keys.CONTROL;
    if (event.altKey || event.ctrlKey || event.metaKey || !panel._getActiveClock()) {
      return;
    }

    if (keyCode === Keys.ARROW_UP || keyCode === Keys.ARROW_DOWN) {
      this.reset();
      panel._getActiveClock().modifyValue(keyCode === Keys.ARROW_UP);
    } else if (/^\d$/.test(key)) {
      this.onDigit(key);
    } else if (key === ':') {
      if (!this.hasMovedOn) {
        this.takeBuffer();
        panel._switchNextClock(true, false);
      }
    } else if (!panel._chooseDayHalf(key)) {
      return;
    }
    event.preventDefault();
  }

  onKeyUp({ keyCode }: ControlEvent): void {
    const { panel } = this;
    if (
      keyCode === Keys.CONTROL &&
      this.isControlAlone &&
      panel._allows24() &&
      !panel._activeClock
    ) {
      panel._getActiveClock()._toggle2400();
    }
    this.isControlAlone = false;
  }

  private onDigit(digit: string): void {
    const { panel } = this;
    const { max } = panel._parts[panel._activeClock];
    this.buffer = Number(this.buffer + digit) > max ? digit : this.buffer + digit;
    const isFull = this.buffer.length > 1 || Number(this.buffer) * 10 > max;
    if (isFull) {
      this.takeBuffer();
      panel._switchNextClock(false, false);
    } else {
      this.timers.restart('coolDown', () => this.takeBuffer(), COOL_DOWN);
    }
    this.hasMovedOn = isFull;
  }

  private takeBuffer(): void {
    const { buffer } = this;
    this.reset();
    if (buffer) {
      this.panel._getActiveClock().setSelectedValue(Number(buffer));
    }
  }
}

export default ClockKeys;
