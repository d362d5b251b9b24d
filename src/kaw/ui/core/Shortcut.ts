/** Keyboard shortcuts of a control: they work while the focus is inside it. */
import assert from '../../base/assert.ts';
import type { ControlEvent } from '../events/ControlEvent.ts';
import type { Element as ControlElement } from './Element.ts';
import StaticArea from './StaticArea.ts';
import ShortcutHandling, {
  type ShortcutCallback,
  type ShortcutSpec,
} from './shortcut/ShortcutHandling.ts';

const { DATA_KEY } = ShortcutHandling;

const Shortcut = {
  // All checks come before the first change to the control, so a call that throws leaves neither a
  // delegate nor a record behind.
  register(scopeControl: ControlElement, spec: ShortcutSpec, callback: ShortcutCallback): void {
    if (!scopeControl) {
      throw new Error('Shortcut.register: oScopeControl must be given.');
    }
    if (typeof callback !== 'function') {
      throw new Error('Shortcut.register: a function fnCallback must be given.');
    }
    const shortcutSpec = ShortcutHandling.getNormalizedShortcutSpec(spec);
    ShortcutHandling.validateKeyCombination(shortcutSpec);
    if (ShortcutHandling.findShortcut(scopeControl, shortcutSpec)) {
      throw new Error('Same shortcut is already registered on this element');
    }

    // The callback runs two timers later, when the dispatch of the keydown is over, so calling
    // preventDefault on the event there comes too late.
    const run = (event: ControlEvent) => leaveAndReturn(() => callback.call(undefined, event));
    const delegate = {
      canSkipRendering: true,
      onkeydown: (event: ControlEvent) =>
        ShortcutHandling.handleKeydown(shortcutSpec, spec, run, event),
    };
    scopeControl.addEventDelegate(delegate);
    const platformIndependentShortcutString =
      ShortcutHandling.getNormalizedShortcutString(shortcutSpec);
    // The record keeps the delegate because unregister must hand the same object to
    // removeEventDelegate.
    scopeControl.data(DATA_KEY, [
      ...ShortcutHandling.getShortcuts(scopeControl),
      { shortcutSpec, platformIndependentShortcutString, delegate },
    ]);
  },

  isRegistered(scopeControl: ControlElement, spec: ShortcutSpec): boolean {
    assert(scopeControl, 'Shortcut.isRegistered: oScopeControl must be given.');
    return !!scopeControl && !!find(scopeControl, spec);
  },

  /** Answers whether the control had the shortcut. */
  unregister(scopeControl: ControlElement, spec: ShortcutSpec): boolean {
    assert(scopeControl, 'Shortcut.unregister: oScopeControl must be given.');
    const record = scopeControl && find(scopeControl, spec);
    if (!record) {
      return false;
    }
    scopeControl.removeEventDelegate(record.delegate);
    // Drops the record by identity, so the lookup has to answer the very object that the stored
    // list holds, not a copy.
    scopeControl.data(
      DATA_KEY,
      ShortcutHandling.getShortcuts(scopeControl).filter((other) => other !== record),
    );
    return true;
  },
};

function find(control: ControlElement, spec: ShortcutSpec) {
  return ShortcutHandling.findShortcut(control, ShortcutHandling.getNormalizedShortcutSpec(spec));
}

/**
 * Runs the action after the focus has left its place and come back: a field then takes over what the
 * user has typed, as it does when a button is pressed.
 */
function leaveAndReturn(action: () => void): void {
  // Read before the timers start, since the span takes the focus in the first of them.
  const focused = document.activeElement as HTMLElement | null;
  const elsewhere = document.createElement('span');
  // A span can't take the focus without a tabindex.
  elsewhere.tabIndex = 0;
  elsewhere.id = 'kaw-ui-shortcut-focus';
  // Opposite offsets of 50% leave no room between them: in an area 800 pixels wide, 400 from the
  // left and 400 from the right give a width of 0.
  Object.assign(elsewhere.style, {
    position: 'absolute',
    top: '50%',
    bottom: '50%',
    left: '50%',
    right: '50%',
  });
  StaticArea.getDomRef().append(elsewhere);

  // The first timer lets the current key event finish. The second returns the focus before the
  // span goes, and the action comes last, so it sees what the field's blur and change handlers
  // have stored synchronously.
  setTimeout(() => {
    elsewhere.focus();
    setTimeout(() => {
      focused?.focus();
      elsewhere.remove();
      action();
    }, 0);
  }, 0);
}

export default Shortcut;
