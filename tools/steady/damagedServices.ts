/**
 * No change of a user is lost. A page over an OData service gets damaged metadata, or damaged answers to its
 * batches. What the user has written is then saved, or still pending and reported; once the service is well
 * again, all of it can be saved.
 */
import { CaseWatch, type Outcome } from './CaseWatch.ts';
import { damageBatch, damageMetadata, ELSEWHERE } from './damageText.ts';
import { isClear } from './isClear.ts';
import { NotePage } from './NotePage.ts';
import { NoteService } from './NoteService.ts';
import type { Version } from './noteMetadata.ts';
import { Random } from './Random.ts';
import type { WatchedApp } from './WatchedApp.ts';

/** What comes damaged. */
const MOMENTS = ['metadata', 'rows', 'answer', 'answer'] as const;
type Moment = (typeof MOMENTS)[number] | 'nothing';
/** How often the user tries to save before he gives up. */
const PATIENCE = 3;

export function damagedServices(app: WatchedApp) {
  const used = new Set<Version>();
  let count = 0;

  return async (random: Random): Promise<Omit<Outcome, 'number'>> => {
    const version = random.pick<Version>(['v2', 'v4']);
    const run = (chance: Random, moment: Moment) => {
      const url = `https://notes.example/${count++}`;
      return runCase(
        app,
        new NoteService(app.platform.network, url, version, chance),
        chance,
        moment,
      );
    };
    if (!used.has(version)) {
      used.add(version);
      await run(new Random(0, 0), 'nothing');
    }
    return run(random, random.pick(MOMENTS));
  };
}

async function runCase(app: WatchedApp, service: NoteService, random: Random, moment: Moment) {
  const watch = new CaseWatch(app);
  const { notes } = service;
  let damage = 'nothing';
  const damaged = (change: typeof damageBatch) => (answer: Parameters<typeof damageBatch>[0]) => {
    const result = change(answer, random);
    damage = result.damage;
    return result.answer;
  };

  // the page
  if (moment === 'metadata') {
    service.metadata = damaged(damageMetadata)(service.metadata);
  } else if (moment === 'rows') {
    service.damageBatch = damaged(damageBatch);
  }
  const page = new NotePage(app, service);
  const rest = async (what: string) =>
    watch.demand(await app.waitUntil(() => page.isAtRest), `${what} has no end`);
  await rest('reading');
  if (moment === 'metadata') {
    const exploring = page.exploreMetadata().then(() => true);
    await app.platform.flush();
    watch.demand(await Promise.race([exploring, false]), 'exploring the metadata has no end');
  }

  // the user
  const written = [0, 1].map((row) => `typed ${row}`).filter((text, row) => page.write(row, text));
  if (random.oneIn(2) && page.add('added')) {
    written.push('added');
  }
  if (moment === 'answer') {
    service.damageBatch = damaged(damageBatch);
  }
  page.submit();
  await rest('saving');
  const reports = [...page.failures, ...page.takeMessages()];
  const isSaved = () => written.every((text) => [...notes.values()].includes(text));
  // without proper metadata the model may refuse it at once
  const isKept = moment === 'metadata' || page.hasPendingChanges;
  watch.demand(isSaved() || isKept, 'a change is lost');
  watch.demand(isSaved() || reports.length > 0, 'nobody is told that a change is not saved');
  watch.demand(reports.every(isClear), `unclear: ${reports.join(' | ')}`);

  // the service is well again
  if (moment !== 'metadata') {
    for (let round = 0; round < PATIENCE && page.hasPendingChanges; round++) {
      page.submit();
      await rest('saving again');
    }
    watch.demand(isSaved() && !page.hasPendingChanges, 'a change cannot be saved any more');
    page.refresh();
    await rest('reading again');
    watch.demand(
      page.texts.sort().join() === [...notes.values()].sort().join(),
      `the page shows ${page.texts} in place of ${[...notes.values()]}`,
    );
  }

  // the other servers
  const strays = app.platform.network.requests.filter(({ url }) => url.startsWith(ELSEWHERE));
  watch.demand(!/secret|csrf|"token"/i.test(JSON.stringify(strays)), 'a secret goes elsewhere');
  watch.demand(
    moment === 'metadata' || strays.length === 0,
    `${strays[0]?.method} goes to ${strays[0]?.url}`,
  );

  // the end
  page.close();
  page.takeMessages();
  await watch.expectNothingLeft();
  return {
    description: `${service.version}, ${moment}: ${damage}`,
    figures: { 'services that failed the user': Number(reports.length > 0) },
    ...watch.result,
  };
}
