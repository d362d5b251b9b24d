import { join } from 'node:path';
import { type BuildOptions, buildSync } from 'esbuild';

export const bootDirectory = join(import.meta.dirname, '../src/boot');

/** Bundles a start-up unit, a file of src/boot, into one plain script. */
export function bundleBootUnit(unit: string, options: BuildOptions = {}): string {
  const { outputFiles } = buildSync({
    entryPoints: [join(bootDirectory, unit)],
    bundle: true,
    write: false,
    format: 'iife',
    target: 'es2022',
    ...options,
  });
  return outputFiles![0].text;
}
