import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createPlatform, type Platform, type PlatformOptions } from '../platform/index.ts';

export type PlatformName = 'android' | 'ios';

export interface StartOptions extends PlatformOptions {
  /** Of the page's address, with its "?". */
  query?: string;
}

/** Starts the built runtime on the native app's stand-in, the way the app does. */
export function startBuilt(dist: string, name: PlatformName, options?: StartOptions): Platform {
  const { platform, start } = prepareStart(dist, name, options);
  start();
  return platform;
}

/** The same in two steps, for those who measure: the stand-in first, then the scripts. */
export function prepareStart(dist: string, name: PlatformName, options: StartOptions = {}) {
  const platform = createPlatform({
    ...options,
    platform: name,
    files: { 'https://cards.example/resources/': join(dist, 'resources'), ...options.files },
    url: `https://cards.example/${options.query ?? ''}`,
  });
  const read = (path: string) => readFileSync(join(dist, path), 'utf8');
  const preboot = read(`boot/preboot-${name}.js`);
  const runtime = `(function (window, globalThis) {${read('runtime.js')}\n}).call(window, window, window)`;
  const finalize = read('boot/finalizejscore.js');

  const start = () => {
    platform.run(preboot, `preboot-${name}.js`);
    platform.run(runtime, 'runtime.js');
    platform.run(finalize, 'finalizejscore.js');
  };
  return { platform, start };
}

/** The engine that runs the platform's scripts, by the words in which it tells of a mistake. */
export function engineOf(platform: Platform): 'V8' | 'JavaScriptCore' | undefined {
  const message = String(platform.run('try { null.member } catch (error) { error.message }'));

  if (message.startsWith('null is not an object')) {
    return 'JavaScriptCore';
  }
  return message.startsWith('Cannot read properties of null') ? 'V8' : undefined;
}
