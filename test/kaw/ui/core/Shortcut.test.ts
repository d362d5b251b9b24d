/*
 * Checks keyboard shortcuts from registration on a control to the call of the callback. Key events
 * are dispatched on real elements and bubble up to the control that holds the shortcut; the
 * callback follows later, so tests wait for platform.flush() first. The table at the end tests
 * ShortcutHandling alone, with plain objects as events.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Shortcut from '../../../../src/kaw/ui/core/Shortcut.ts';
import ShortcutHandling from '../../../../src/kaw/ui/core/shortcut/ShortcutHandling.ts';
import { platform } from '../../../support/platform.ts';
import { Box, byId, create, Field, show, startPage } from '../../../support/testControls.ts';

beforeEach(startPage);

/**
 * Returns false when a handler has called preventDefault, which works only on a cancelable event.
 * So true means that the key was left to the browser.
 */
const press = (id: string, key: string, more: KeyboardEventInit = {}) =>
  byId(id).dispatchEvent(
    new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more }),
  );

describe('a shortcut', () => {
  it('runs when the focus has left the field and come back', async () => {
    const field = create(Field, 'f');
    const form = create(Box, 'b', { content: field });
    await show(form);
    const steps: string[] = [];
    byId('f').addEventListener('blur', () => steps.push('left'));
    Shortcut.register(form, 'Ctrl+S', (event) => {
      steps.push(`${event.type} in ${document.activeElement!.id}`);
    });

    byId('f').focus();
    expect(press('f', 's')).toBe(true);
    expect(press('f', 's', { ctrlKey: true })).toBe(false);
    // The event is already consumed, but neither the blur nor the callback has happened. Both
    // follow in the flush, the blur first, so blur handlers are done when the callback runs.
    expect(steps).toEqual([]);
    await platform.flush();
    expect(steps).toEqual(['left', 'keydown in f']);
    expect(document.getElementById('kaw-ui-shortcut-focus')).toBeNull();
  });

  it('belongs to the innermost control that has it', async () => {
    const inner = create(Box, 'i');
    const outer = create(Box, 'o', { content: inner });
    await show(outer);
    const [first, second] = [vi.fn(), vi.fn()];
    Shortcut.register(inner, 'Ctrl+Enter', first);
    Shortcut.register(outer, 'ctrl + enter', second);
    // The meta key matches 'Ctrl' here, just as ctrlKey does further down. The outer control has
    // the same shortcut but is not called while the inner one holds it.
    press('i', 'Enter', { metaKey: true });
    await platform.flush();
    expect([first.mock.calls.length, second.mock.calls.length]).toEqual([1, 0]);

    // 'Control+Return' is another spelling of 'Ctrl+Enter', so this removes the entry and the next
    // attempt finds nothing.
    expect(Shortcut.unregister(inner, 'Control+Return')).toBe(true);
    expect(Shortcut.unregister(inner, 'Ctrl+Enter')).toBe(false);
    expect(Shortcut.isRegistered(inner, 'Ctrl+Enter')).toBe(false);
    press('i', 'Enter', { ctrlKey: true });
    await platform.flush();
    expect([first.mock.calls.length, second.mock.calls.length]).toEqual([1, 1]);
  });

  it('refuses what it can not do', () => {
    const box = create(Box, 'b');
    const register = (spec: string, callback: any = () => {}) =>
      Shortcut.register(box, spec, callback);
    expect(() => Shortcut.register(null!, 'F2', () => {})).toThrow('oScopeControl must be given.');
    expect(() => register('F2', 'no function')).toThrow('a function fnCallback must be given.');
    // Order and case of the modifiers do not count, so the next registration is a duplicate.
    register('Shift+Ctrl+A');
    expect(() => register('ctrl+shift+a')).toThrow(
      'Same shortcut is already registered on this element',
    );
    // Refused are characters without a modifier or with Shift alone, Space and Tab on their own,
    // specs without a key, and an unknown modifier. The second argument of expect names the spec
    // that failed.
    for (const spec of ['a', 'Shift+1', 'Space', 'Tab', 'Ctrl+', 'Ctrl', 'Ctrl+Alt', 'Fn+A']) {
      expect(() => register(spec), spec).toThrow('The shortcut');
    }
    expect(Shortcut.isRegistered(box, undefined!)).toBe(false);
  });
});

// With Alt held, key may be '¡', so keyCode 49 identifies the 1; likewise keyCode 83 finds S on a
// Cyrillic layout, while 'Ctrl+ы' matches by key. Shift is dropped from 'Ctrl+Shift+?', and
// 'Ctrl++' matches although Shift is pressed.
it.each([
  ['Ctrl+Shift+s', 'ctrl+shift+s', { key: 'S', ctrlKey: true, shiftKey: true }],
  ['Alt+1', 'alt+1', { key: '¡', keyCode: 49, altKey: true }],
  ['Ctrl+ы', 'ctrl+ы', { key: 'ы', keyCode: 83, ctrlKey: true }],
  ['Ctrl+S', 'ctrl+s', { key: 'ы', keyCode: 83, ctrlKey: true }],
  ['Ctrl++', 'ctrl++', { key: '+', ctrlKey: true, shiftKey: true }],
  ['Ctrl+Shift+?', 'ctrl+?', { key: '?', ctrlKey: true }],
  ['Ctrl+Space', 'ctrl+space', { key: ' ', ctrlKey: true }],
  ['Del', 'delete', { key: 'Delete' }],
])('%s is %s', (text, normalized, keyEvent) => {
  const spec = ShortcutHandling.getNormalizedShortcutSpec(text);
  expect(ShortcutHandling.getNormalizedShortcutString(spec)).toBe(normalized);

  const callback = vi.fn();
  const handle = (more: object) =>
    ShortcutHandling.handleKeydown(spec, text, callback, {
      isMarked: () => false,
      setMarked() {},
      preventDefault() {},
      ...keyEvent,
      ...more,
    } as any);
  handle({});
  expect(callback).toHaveBeenCalledTimes(1);
  // Flips the Alt key: rows without altKey now have it pressed, and the 'Alt+1' row loses it. The
  // count must stay at 1, since modifiers have to match exactly.
  handle({ altKey: !('altKey' in keyEvent) });
  expect(callback).toHaveBeenCalledTimes(1);
});
