/** What the rows share that stand in the page of the runtime. */
import type { NativeApp } from '../../NativeApp.ts';

export function createArea({ platform }: NativeApp): HTMLElement {
  const { document } = platform.window;
  return document.body.appendChild(document.createElement('div'));
}

/** Records of the window's own realm, as those of a card are. */
export function toOwn<Value extends object>({ platform }: NativeApp, value: Value): Value {
  return platform.window.JSON.parse(JSON.stringify(value));
}
