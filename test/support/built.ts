import { execFile } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { afterAll, beforeAll } from 'vitest';

/** Has the runtime built before the tests of the file, with these options; answers the folder. */
export function useBuild(...options: string[]): string {
  const folder = mkdtempSync(join(tmpdir(), 'runtime-'));

  beforeAll(() => build(folder, ...options), 120_000);
  afterAll(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

/** Builds the runtime into the folder. */
export async function build(folder: string, ...options: string[]): Promise<void> {
  const tool = ['--import', './tools/typescript.mjs', 'tools/build.ts', '--to', folder, ...options];
  await promisify(execFile)(process.execPath, tool, { cwd: join(import.meta.dirname, '../..') });
}
