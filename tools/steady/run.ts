/**
 * The long runs on the built files: damaged cards, damaged answers of services and damaged charts, and cards of
 * each type that are made, left at rest and destroyed.
 * It prints their figures, and ends with the status 1 where one is wrong. It takes, behind "--":
 * - `--seed <number>`, to repeat a run; `--case cards/<number>` (or services, or charts), to repeat only that
 *   case of it;
 * - `--cards <count>`, `--services <count>`, `--charts <count>` and `--each <count>`, for other amounts than
 *   10,000, 2,000, 2,000 and 1,000;
 * - `--processes <count>`, for more than two at a time;
 * - `--runtime <folder>`, to run another build than that in dist/.
 */
import { fork } from 'node:child_process';
import { randomInt } from 'node:crypto';
import { join, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import type { Outcome } from './CaseWatch.ts';
import type { Subject } from './damagedCases.ts';
import type { Job, Report } from './job.ts';
import type { Leftovers } from './leftovers.ts';
import { mortals } from './mortals.ts';

const SUBJECTS: readonly Subject[] = ['cards', 'services', 'charts'];
/** The damaged cases that share one runtime. Runtimes take turns with the platforms. */
const BATCH = 200;
/** In milliseconds. A card that takes longer hangs. */
const PATIENCE = 180_000;
/** In bytes: no two collections leave quite the same. */
const HEAP_TOLERANCE = 500_000;
/** What the engine compiles and discards of its own accord would move the heap by megabytes. */
const CALM_ENGINE = ['--no-opt', '--no-flush-bytecode', '--no-compilation-cache'];

const { values } = parseArgs({
  options: {
    seed: { type: 'string', default: String(randomInt(1e9)) },
    case: { type: 'string' },
    cards: { type: 'string', default: '10000' },
    services: { type: 'string', default: '2000' },
    charts: { type: 'string', default: '2000' },
    each: { type: 'string', default: '1000' },
    processes: { type: 'string', default: '2' },
    runtime: { type: 'string', default: join(import.meta.dirname, '../../dist') },
  },
});
const dist = resolve(process.env.INIT_CWD ?? '.', values.runtime);
const seed = toNumber('seed');
const platformOf = (turn: number) => (Math.floor(turn) % 2 ? 'ios' : 'android');

console.log(`Seed ${seed}`);
if (values.case === undefined) {
  for (const subject of SUBJECTS) {
    await runDamaged(subject, [...Array(toNumber(subject)).keys()]);
  }
  await runLeftovers(toNumber('each'));
} else {
  const [subject, number] = values.case.split('/');
  await runDamaged(subject as Subject, [Number(number)]);
}

async function runDamaged(subject: Subject, all: number[]): Promise<void> {
  if (all.length === 0) {
    return;
  }
  const jobs = Array.from({ length: Math.ceil(all.length / BATCH) }, (_, index): Job => {
    const numbers = all.slice(index * BATCH, (index + 1) * BATCH);
    return { dist, platform: platformOf(numbers[0] / BATCH), subject, seed, numbers };
  });
  const outcomes: Outcome[] = [];
  const figures: Record<string, number> = {};

  const seconds = await runJobs(jobs, ({ outcome }) => {
    const { number, description, faults } = outcome!;
    outcomes.push(outcome!);
    for (const [name, count] of Object.entries(outcome!.figures)) {
      figures[name] = (figures[name] ?? 0) + count;
    }
    if (faults.length > 0) {
      fail(`Case ${subject}/${number}, ${description}`, faults);
    }
  });

  const [slowest] = outcomes.sort((one, other) => other.duration - one.duration);
  console.log(`${outcomes.length} of ${all.length} damaged ${subject} in ${seconds} s`);
  console.table({
    ...figures,
    'cases with a fault': outcomes.filter(({ faults }) => faults.length > 0).length,
    [`slowest case (${slowest?.number}), ms`]: Math.round(slowest?.duration),
  });
}

async function runLeftovers(count: number): Promise<void> {
  if (count === 0) {
    return;
  }
  const jobs = mortals().map(
    ({ name }, turn): Job => ({ dist, platform: platformOf(turn), mortal: name, count }),
  );
  const rows: Record<string, object> = {};

  const seconds = await runJobs(jobs, ({ leftovers }) => {
    if (leftovers) {
      const { name, growth, kept, heap } = leftovers;
      rows[name] = { ...growth, 'still in memory': kept, 'heap, kB': Math.round(heap / 1000) };
      console.log(`${name}: done`);
      judge(leftovers);
    }
  });
  console.log(`What has grown after ${count} of each kind, in ${seconds} s`);
  console.table(rows);
}

function judge({ name, growth, kept, heap, faults }: Leftovers): void {
  const grown = Object.entries({ ...growth, 'still in memory': kept })
    .filter(([, amount]) => amount > 0)
    .map(([holding, amount]) => `left behind: ${amount} ${holding}`);
  const all = [
    ...faults,
    ...grown,
    ...(heap > HEAP_TOLERANCE ? [`left behind: ${heap} bytes`] : []),
  ];

  if (all.length > 0) {
    fail(name, all);
  }
}

/** Answers how many seconds it has taken. */
async function runJobs(jobs: Job[], onReport: (report: Report) => void): Promise<number> {
  const start = Date.now();
  const work = async () => {
    for (let job = jobs.shift(); job; job = jobs.shift()) {
      await runJob(job, onReport);
    }
  };
  await Promise.all(Array.from({ length: toNumber('processes') || 1 }, work));
  return Math.round((Date.now() - start) / 1000);
}

async function runJob(job: Job, onReport: (report: Report) => void): Promise<void> {
  const execArgv = [...process.execArgv, ...('mortal' in job ? CALM_ENGINE : [])];
  const child = fork(join(import.meta.dirname, 'job.ts'), [JSON.stringify(job)], { execArgv });
  const watchdog = setTimeout(() => child.kill('SIGKILL'), PATIENCE);
  let reports = 0;

  child.on('message', (report: Report) => {
    watchdog.refresh();
    reports++;
    onReport(report);
  });
  const status = await new Promise((resolve) => child.on('close', resolve));
  clearTimeout(watchdog);

  if (status !== 0) {
    const subject = 'numbers' in job ? `Case ${job.subject}/${job.numbers[reports]}` : job.mortal;
    fail(subject, [child.killed ? 'it hangs' : 'it ends the process']);
  }
}

function fail(subject: string, faults: string[]): void {
  console.error([subject, ...faults].join('\n  '));
  process.exitCode = 1;
}

function toNumber(option: keyof typeof values): number {
  if (!/^\d+$/.test(values[option] ?? '')) {
    console.error(`--${option} is a whole number, not "${values[option]}"`);
    process.exit(1);
  }
  return Number(values[option]);
}
