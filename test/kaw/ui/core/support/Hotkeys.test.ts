/*
 * Checks the key combinations that open the developer tools, by dispatching key events on the
 * document and watching which tool module is used. The tools are registered with the loader under
 * their real names, and since they are loaded asynchronously, the first test flushes the platform
 * before it looks at the calls.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import Hotkeys from '../../../../../src/kaw/ui/core/support/Hotkeys.ts';
import { platform } from '../../../../support/platform.ts';

const LEFT = 1;
const RIGHT = 2;

/** Answers whether the page keeps the key from the browser. */
function press(letter: string, altLocation: number, more: KeyboardEventInit = {}): boolean {
  // The Alt key goes first because only its own event tells left from right. The events must be
  // cancelable: dispatchEvent returns false once a listener has prevented the default, hence the
  // negation.
  const keys = { altKey: true, ctrlKey: true, shiftKey: true, cancelable: true, ...more };
  document.dispatchEvent(
    new KeyboardEvent('keydown', { ...keys, keyCode: 18, location: altLocation }),
  );
  return !document.dispatchEvent(
    new KeyboardEvent('keydown', { ...keys, keyCode: letter.charCodeAt(0) }),
  );
}

Hotkeys.init();

it('opens the tools of developers with the left Alt key', async () => {
  const open = vi.fn();
  const openSupportTool = vi.fn();
  let type = 'TOOL';
  const { defineModuleSync } = kaw.ui.loader._;
  defineModuleSync('kaw/ui/core/support/techinfo/TechnicalInfo.js', { open });
  defineModuleSync('kaw/ui/core/support/Support.js', {
    StubType: { APPLICATION: 'APPLICATION' },
    getStub: () => ({ getType: () => type, openSupportTool }),
  });

  expect(press('P', RIGHT)).toBe(false);
  expect(press('P', LEFT, { shiftKey: false })).toBe(false);
  expect(press('Q', LEFT)).toBe(false);
  expect(press('P', LEFT)).toBe(true);
  expect(press('S', LEFT)).toBe(true);
  await platform.flush();
  expect(open).toHaveBeenCalledTimes(1);
  expect(open.mock.calls[0]![0]().modules).toBe(kaw.ui.loader._.getAllModules());
  // The key was kept from the browser, yet the tool opens only for a stub of type APPLICATION,
  // which is set next.
  expect(openSupportTool).not.toHaveBeenCalled();

  type = 'APPLICATION';
  press('S', LEFT);
  await platform.flush();
  expect(openSupportTool).toHaveBeenCalledTimes(1);
});

it('tells which tool is missing', () => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const cause = new Error('no such file');
  // Fails at once, so no flush is needed.
  vi.spyOn(kaw.ui, 'require').mockImplementation(((_names: string[], _use: any, fail: any) =>
    fail(cause)) as any);
  press('P', LEFT);
  expect(error).toHaveBeenCalledWith(
    "Could not load module 'kaw/ui/core/support/techinfo/TechnicalInfo':",
    cause,
  );
});
