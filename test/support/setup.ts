import { afterAll, afterEach, expect, vi } from 'vitest';
import type { startFromSources as Start } from '../../tools/sourceRuntime.ts';

// Every test file gets a document, a native app and a loader of its own. Test files share a
// process, so that jsdom and compiled sources are loaded once; what they import starts anew.
vi.resetModules();
const { platform } = await import('./platform.ts');
const { mocks } = await import('./mocks.ts');
const { startFromSources }: { startFromSources: typeof Start } = await import(
  '../../tools/sourceRuntime.ts'
);

// A test catches the messages that it provokes, as with vi.spyOn(console, …) or vi.spyOn(Log, …).
const uncaught: string[] = [];
const { warn, error, assert } = console;
console.warn = (...texts) => void uncaught.push(`warning: ${texts.join(' ')}`);
console.error = (...texts) => void uncaught.push(`error: ${texts.join(' ')}`);
console.assert = (condition, ...texts) => {
  if (!condition) {
    uncaught.push(`failed assertion: ${texts.join(' ')}`);
  }
};
afterEach(() => {
  expect(uncaught.splice(0), 'messages that the test has not caught').toEqual([]);
});

// A busy machine may need longer than the second that is waited by default.
const { waitFor, waitUntil } = vi;
const patient = (options?: number | object) =>
  typeof options === 'number' ? options : { timeout: 120_000, ...options };
vi.waitFor = (callback, options) => waitFor(callback, patient(options));
vi.waitUntil = (callback, options) => waitUntil(callback, patient(options));

const takeBack = platform.publish();
const names = new Set(Reflect.ownKeys(globalThis));
// the built runtime begins with the same setting
window['kaw-ui-config'] = { compatVersion: 'edge' };
startFromSources();

afterAll(() => {
  Object.assign(console, { warn, error, assert });
  Object.assign(vi, { waitFor, waitUntil });
  mocks.clear();
  takeBack();
  for (const name of Reflect.ownKeys(globalThis)) {
    // the test runner keeps its own state there too, under names such as __vitest_worker__
    if (!names.has(name) && !/^__vi/i.test(String(name))) {
      Reflect.deleteProperty(globalThis, name);
    }
  }
});
