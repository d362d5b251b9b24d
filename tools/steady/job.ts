/** One share of the runs, in a process of its own: whoever has started it can end it where it hangs. */
import type { PlatformName } from '../startBuilt.ts';
import type { Outcome } from './CaseWatch.ts';
import { damagedCases, type Subject } from './damagedCases.ts';
import { type Leftovers, leftovers } from './leftovers.ts';
import { mortals } from './mortals.ts';

export type Job = { dist: string; platform: PlatformName } & (
  | { subject: Subject; seed: number; numbers: number[] }
  | { mortal: string; count: number }
);

/** An empty one is a sign of life. */
export interface Report {
  outcome?: Outcome;
  leftovers?: Leftovers;
}

/** More lives than any of the runtime's caches has entries. */
const WARM_UP = 300;

const job: Job = JSON.parse(process.argv[2]);
const tell = (report: Report) => new Promise((resolve) => process.send!(report, resolve));

if ('numbers' in job) {
  const { subject, dist, platform, seed, numbers } = job;
  for await (const outcome of damagedCases(subject, dist, platform, seed, numbers)) {
    await tell({ outcome });
  }
} else {
  const mortal = mortals().find(({ name }) => name === job.mortal)!;
  const rounds = { count: job.count, warmUp: WARM_UP, onLife: () => tell({}) };
  await tell({ leftovers: await leftovers(job.dist, job.platform, mortal, rounds) });
}
process.disconnect();
