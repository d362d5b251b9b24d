import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createPlatform, type Platform } from '../platform/index.ts';

/** Starts the built runtime on the native app's stand-in, the way the app does. */
export function startBuilt(dist: string, name: 'android' | 'ios', query = ''): Platform {
  const platform = createPlatform({
    platform: name,
    files: { 'https://cards.example/resources/': join(dist, 'resources') },
    url: `https://cards.example/${query}`,
  });
  const read = (path: string) => readFileSync(join(dist, path), 'utf8');

  platform.run(read(`boot/preboot-${name}.js`), `preboot-${name}.js`);
  platform.run(
    `(function (window, globalThis) {${read('runtime.js')}\n}).call(window, window, window)`,
    'runtime.js',
  );
  platform.run(read('boot/finalizejscore.js'), 'finalizejscore.js');
  return platform;
}
