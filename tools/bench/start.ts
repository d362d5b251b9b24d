/**
 * Measures the start of the built runtime: the time from the first script to "zt5Booted" and on to a
 * core that is ready, and the size of each built script. The first start runs cold code. Run it with
 * `npm run bench:start`.
 */
import { readdirSync, statSync } from 'node:fs';
import { join, relative } from 'node:path';
import { prepareStart } from '../startBuilt.ts';

const dist = join(import.meta.dirname, '../../dist');
const starts = 10;

for (const name of ['android', 'ios'] as const) {
  const booted: number[] = [];
  const ready: number[] = [];

  for (let start = 0; start < starts; start++) {
    const { platform, start: run } = prepareStart(dist, name);
    const begin = performance.now();
    run();
    booted.push(performance.now() - begin);
    await platform.flush();
    ready.push(performance.now() - begin);
    platform.close();
  }
  console.log(`${name}: booted in ${show(booted)}, ready in ${show(ready)}`);
}

for (const path of readdirSync(dist, { recursive: true, encoding: 'utf8' }).sort()) {
  // the debug mode's copies of single modules are no part of a start
  if (path.endsWith('.js') && !path.endsWith('-dbg.js')) {
    const size = statSync(join(dist, path)).size / 1024;
    console.log(`${size.toFixed(1).padStart(8)} KB  ${relative('.', path)}`);
  }
}

function show([first, ...others]: number[]): string {
  const median = others.sort((a, b) => a - b)[Math.floor(others.length / 2)];
  return `${first.toFixed(0)} ms (cold), ${median.toFixed(0)} ms (median of the next)`;
}
