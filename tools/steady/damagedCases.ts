import type { PlatformName } from '../startBuilt.ts';
import type { Outcome } from './CaseWatch.ts';
import { damagedCards } from './damagedCards.ts';
import { damagedCharts } from './damagedCharts.ts';
import { damagedServices } from './damagedServices.ts';
import { Random } from './Random.ts';
import { WatchedApp } from './WatchedApp.ts';

type RunCase = (random: Random) => Promise<Omit<Outcome, 'number'>>;

const SUBJECTS = {
  cards: damagedCards,
  services: damagedServices,
  charts: damagedCharts,
} satisfies Record<string, (app: WatchedApp) => RunCase>;

/** What is damaged. */
export type Subject = keyof typeof SUBJECTS;

/** The cases of these numbers, one after the other in one runtime. Each follows from the seed and its number alone. */
export async function* damagedCases(
  subject: Subject,
  dist: string,
  platform: PlatformName,
  seed: number,
  numbers: number[],
): AsyncGenerator<Outcome> {
  const app = new WatchedApp(dist, platform);

  try {
    await app.platform.flush();
    const runCase: RunCase = SUBJECTS[subject](app);
    for (const number of numbers) {
      yield { number, ...(await runCase(new Random(seed, number))) };
    }
  } finally {
    app.close();
  }
}
