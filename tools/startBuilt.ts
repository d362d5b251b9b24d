import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createPlatform, type Platform } from '../platform/index.ts';

/** Starts the built runtime on the native app's stand-in, the way the app does. */
export function startBuilt(dist: string, name: 'android' | 'ios', query = ''): Platform {
  const { platform, start } = prepareStart(dist, name, query);
  start();
  return platform;
}

/** The same in two steps, for those who measure: the stand-in first, then the scripts. */
export function prepareStart(dist: string, name: 'android' | 'ios', query = '') {
  const platform = createPlatform({
    platform: name,
    files: { 'https://cards.example/resources/': join(dist, 'resources') },
    url: `https://cards.example/${query}`,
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
