/*
 * Plays key events on the document and checks that Ctrl, Shift and T start the recorder if the
 * left Alt key went down before.
 */
import { expect, it, vi } from 'vitest';
import RecorderHotkeyListener from '../../../../src/kaw/ui/test/RecorderHotkeyListener.ts';

it('starts the recorder for the left Alt key only', async () => {
  const init = vi.fn();
  // Defined under the recorder's module name before any key is pressed, so this stub is what gets
  // loaded.
  (globalThis as any).kaw.ui.define('kaw/ui/testrecorder/Bootstrap', [], () => ({ init }));
  RecorderHotkeyListener.init();

  const press = (location: number, shiftKey = true) => {
    const keys = { altKey: true, ctrlKey: true, shiftKey, cancelable: true };
    document.dispatchEvent(new KeyboardEvent('keydown', { ...keys, keyCode: 18, location }));
    const event = new KeyboardEvent('keydown', { ...keys, keyCode: 84 });
    document.dispatchEvent(event);
    // A held key repeats its event; the recorder must still start once.
    document.dispatchEvent(new KeyboardEvent('keydown', { ...keys, keyCode: 84, repeat: true }));
    return event.defaultPrevented;
  };

  expect([press(2), press(1, false), press(1)]).toEqual([false, false, true]);
  await vi.waitFor(() => expect(init).toHaveBeenCalled());
  expect(init.mock.calls).toEqual([[['true']]]);
});
