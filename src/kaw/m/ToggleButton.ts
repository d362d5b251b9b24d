/*
 * Adds a pressed state to the button that flips with each press and is reported in the press
 * event. Key handling is replaced on both key down and key up, and either way leads through
 * `_pressIfAble`, which lets a press pass only while the button can be pressed.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { AccessibilityInfo } from '../ui/core/Control.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import Keys from '../ui/events/KeyCodeTable.ts';
import { Button } from './Button.ts';
import getText from './shared/getText.ts';
import pressKeys from './shared/pressKeys.ts';
import ToggleButtonRenderer from './ToggleButtonRenderer.ts';

/** A button that stays down until it is pressed again. */
export class ToggleButton extends Button {
  static {
    declareClass(this, 'kaw.m.ToggleButton', {
      metadata: {
        library: 'kaw.m',
        properties: { pressed: { type: 'boolean', group: 'Data', defaultValue: false } },
        events: { press: { parameters: { pressed: { type: 'boolean' } } } },
      },
      renderer: ToggleButtonRenderer,
    });
  }

  constructor(...args: Arguments<ToggleButton>) {
    super(...args);
  }

  /** Keys don't give it the look of being held: that would pass for its state. */
  override onkeydown(event: ControlEvent): void {
    // Which key acts on the way down and which on the way up is left to `pressKeys`, asked here
    // and again in `onkeyup`.
    if (pressKeys.pressesOnDown(this, event)) {
      event.preventDefault();
      this._pressIfAble();
    }
  }

  override onkeyup(event: ControlEvent): void {
    if (event.which === Keys.ENTER) {
      event.setMarked();
    } else if (event.which === Keys.SPACE) {
      // Browsers click a native button when Space is released; preventing the default keeps such a
      // click from adding a second toggle.
      event.preventDefault();
    }
    if (pressKeys.pressesOnUp(this, event)) {
      this._pressIfAble();
    }
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    const info = super.getAccessibilityInfo();
    if (this.getPressed()) {
      info.description = `${info.description} ${getText('ACC_CTR_STATE_PRESSED')}`.trim();
    }
    return info;
  }

  override _press(): void {
    // The state changes before the event fires, so a listener already finds the new one: from
    // false, `getPressed` and the event parameter are both true.
    this.setPressed(!this.getPressed());
    this.firePress({ pressed: this.getPressed() });
  }

  _pressIfAble(): void {
    if (this._isPressable()) {
      this._press();
    }
  }
}

export default ToggleButton;
