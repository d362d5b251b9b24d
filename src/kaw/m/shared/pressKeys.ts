/**
 * The keys that press a control: Enter when it goes down, Space when it comes up where it went down.
 * Escape or Shift while Space is held takes the press back.
 */
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';

export interface SpaceState {
  _bPressedSpace: boolean;
  _bPressedEscapeOrShift: boolean;
}

const pressKeys = {
  /** Follows a key that goes down, and answers whether it presses. Handled events are marked. */
  pressesOnDown(state: SpaceState, event: ControlEvent): boolean {
    const isEnter = event.which === Keys.ENTER && !event.ctrlKey && !event.metaKey;
    if (isEnter) {
      event.setMarked();
    } else if (event.which === Keys.SPACE) {
      event.setMarked();
      event.preventDefault(); // no scrolling
      state._bPressedSpace = true;
    } else {
      pressKeys.interrupts(state, event);
    }
    return isEnter;
  },

  /** The same for a key that comes up. */
  pressesOnUp(state: SpaceState, event: ControlEvent): boolean {
    if (event.which !== Keys.SPACE) {
      return false;
    }
    const presses =
      !!state._bPressedSpace &&
      !state._bPressedEscapeOrShift &&
      !event.isMarked('pressedElsewhere');
    pressKeys.reset(state);
    if (presses) {
      event.setMarked();
    }
    return presses;
  },

  /** Answers whether another key takes back a Space that is held. The rest do nothing meanwhile. */
  interrupts(state: SpaceState, event: ControlEvent): boolean {
    if (!state._bPressedSpace) {
      return false;
    }
    const takesBack = event.which === Keys.ESCAPE || event.which === Keys.SHIFT;
    if (takesBack) {
      state._bPressedEscapeOrShift = true;
    } else {
      event.preventDefault();
    }
    return takesBack;
  },

  /** For a control that loses the focus: the release of the key will go elsewhere. */
  reset(state: SpaceState): void {
    state._bPressedSpace = false;
    state._bPressedEscapeOrShift = false;
  },
};

export default pressKeys;
