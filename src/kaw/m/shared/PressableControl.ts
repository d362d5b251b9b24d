import { Control } from '../../ui/core/Control.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import pressKeys from './pressKeys.ts';

/** A control with the event "press": a tap presses it, and so do Enter and Space. */
export abstract class PressableControl extends Control {
  declare _bPressedSpace: boolean;
  declare _bPressedEscapeOrShift: boolean;

  override ontap(event: ControlEvent): void {
    if (this._isPressable()) {
      event.setMarked();
      this._press();
    }
  }

  override onkeydown(event: ControlEvent): void {
    if (this._isPressable() && pressKeys.pressesOnDown(this, event)) {
      this._press();
    }
  }

  override onkeyup(event: ControlEvent): void {
    if (pressKeys.pressesOnUp(this, event)) {
      this._press();
    }
  }

  override onfocusout(): void {
    pressKeys.reset(this);
  }

  /** Without a listener it is no more than a picture or a text. */
  _isPressable(): boolean {
    return this.hasListeners('press');
  }

  _press(): void {
    this.fireEvent('press');
  }
}

export default PressableControl;
