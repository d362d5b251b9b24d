import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  export interface ProvidedContext {
    /** Where the test files of a run find the runtimes that the first of them has built. */
    builds: string;
  }
}

export default function setup(project: TestProject): () => void {
  const folder = mkdtempSync(join(tmpdir(), 'runtimes-'));

  project.provide('builds', folder);
  return () => rmSync(folder, { recursive: true, force: true });
}
