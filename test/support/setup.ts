import { afterAll, vi } from 'vitest';
import type { startFromSources as Start } from '../../tools/sourceRuntime.ts';

// Every test file gets a document, a native app and a loader of its own. Test files share a
// process, so that jsdom and compiled sources are loaded once; what they import starts anew.
vi.resetModules();
const { platform } = await import('./platform.ts');
const { startFromSources }: { startFromSources: typeof Start } = await import(
  '../../tools/sourceRuntime.ts'
);

const takeBack = platform.publish();
const names = new Set(Reflect.ownKeys(globalThis));
// the built runtime begins with the same setting
window['kaw-ui-config'] = { compatVersion: 'edge' };
startFromSources();

afterAll(() => {
  takeBack();
  for (const name of Reflect.ownKeys(globalThis)) {
    // the test runner keeps its own state there too
    if (!names.has(name) && !String(name).startsWith('__')) {
      Reflect.deleteProperty(globalThis, name);
    }
  }
});
