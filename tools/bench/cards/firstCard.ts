/** The first list card of a new process, with the loading of all that it needs. */
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import type { Side } from './compare.ts';

export function firstCard(side: 'own' | 'peer', dist: string): Side {
  const script = join(import.meta.dirname, 'firstCardProcess.ts');

  return async () => {
    const args = [...process.execArgv, script, side, dist];
    return Number(execFileSync(process.execPath, args, { encoding: 'utf8' }));
  };
}
