import { execFile } from 'node:child_process';
import { existsSync, mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { promisify } from 'node:util';
import { beforeAll, inject } from 'vitest';

/**
 * Has the runtime built with these options before the tests of the file; answers the folder, which
 * all test files of a run share: nobody writes there.
 */
export function useBuild(...options: string[]): string {
  const folder = join(inject('builds'), options.join(' ') || 'plain');

  beforeAll(() => buildOnce(folder, options));
  return folder;
}

/** The first test file that asks for it builds; the others wait for it. */
async function buildOnce(folder: string, options: string[]): Promise<void> {
  const [started, ready, failed] = ['started', 'ready', 'failed'].map(
    (mark) => `${folder}.${mark}`,
  );

  if (mkdirSync(started, { recursive: true })) {
    try {
      await build(folder, ...options);
      mkdirSync(ready);
    } catch (error) {
      mkdirSync(failed);
      throw error;
    }
  }
  while (!existsSync(ready)) {
    if (existsSync(failed)) {
      throw new Error('The build has failed, as the test file tells that has started it');
    }
    await setTimeout(50);
  }
}

/** Builds the runtime into the folder. */
export async function build(folder: string, ...options: string[]): Promise<void> {
  const tool = ['--import', './tools/typescript.mjs', 'tools/build.ts', '--to', folder, ...options];
  await promisify(execFile)(process.execPath, tool, { cwd: join(import.meta.dirname, '../..') });
}
