import { JSDOM } from 'jsdom';
import { startFromSources } from '../../tools/sourceRuntime.ts';

// Every test file gets a document and a loader of its own.
const { window } = new JSDOM('<!doctype html><html><head></head><body></body></html>', {
  url: 'https://cards.example/',
  pretendToBeVisual: true,
});
const scope = globalThis as any;

for (const name of Object.getOwnPropertyNames(window)) {
  if (!(name in scope) || ['Event', 'EventTarget', 'CustomEvent', 'navigator'].includes(name)) {
    Object.defineProperty(scope, name, {
      configurable: true,
      writable: true,
      value: (window as any)[name],
    });
  }
}
scope.window = scope;
scope.kaw = undefined;
startFromSources();
