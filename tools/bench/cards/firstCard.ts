/** The first card of a new process, with the loading of all that it needs. */
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import type { Side } from './compare.ts';
import type { FirstCard } from './firstCardProcess.ts';

export function firstCard(card: FirstCard, dist: string): Side {
  const script = join(import.meta.dirname, 'firstCardProcess.ts');

  return async () => {
    const args = [...process.execArgv, script, card, dist];
    return Number(execFileSync(process.execPath, args, { encoding: 'utf8' }));
  };
}
