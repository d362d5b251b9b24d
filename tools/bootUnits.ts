import { join } from 'node:path';
import { type BuildOptions, buildSync } from 'esbuild';

/**
 * The built files have no syntax that these lack. What keeps older ones out are the methods that copy
 * an array, such as `toSorted`.
 */
export const OLDEST_ENGINES = ['ios16.0', 'chrome110'];

export const bootDirectory = join(import.meta.dirname, '../src/boot');

/** Bundles a start-up unit, a file of src/boot, into one plain script. */
export function bundleBootUnit(unit: string, options: BuildOptions = {}): string {
  const { outputFiles } = buildSync({
    entryPoints: [join(bootDirectory, unit)],
    bundle: true,
    write: false,
    format: 'iife',
    target: OLDEST_ENGINES,
    ...options,
  });
  return outputFiles![0].text;
}
